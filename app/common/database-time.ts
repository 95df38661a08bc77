/** The database keeps UTC without a zone mark; read as local time it would be hours off. NaN when unreadable. */
export const databaseTimeMs = (text: string): number => Date.parse(`${text.replace(' ', 'T')}Z`);
