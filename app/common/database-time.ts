/** The database keeps UTC without a zone mark; read as local time it would be hours off. NaN when unreadable. */
export const databaseTimeMs = (text: string): number => Date.parse(`${text.replace(' ', 'T')}Z`);

/** The same time as the database writes it. */
export const databaseTime = (ms: number): string => new Date(ms).toISOString().slice(0, 19).replace('T', ' ');
