const ICONS: Record<string, string> = { gift: '🎁', like: '❤️', follow: '➕', share: '🔁', subscribe: '⭐' };

/** The sign of a live event in every log. */
export const eventIcon = (type: string): string => ICONS[type] ?? '•';
