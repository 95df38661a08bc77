/*
 * Holds the like board's themes and narrows unknown values to them by exact match.
 */
import type { LikeBoardTheme } from '../../types/likeboard.ts';

export const THEMES: readonly LikeBoardTheme[] = ['tim', 'hong', 'hoangkim', 'rongvang', 'halloween'];

export const isTheme = (value: unknown): value is LikeBoardTheme => THEMES.includes(value as LikeBoardTheme);
