/*
 * Puts a goal and its progress into words: 0.756 gives "76%".
 */
import { formatNumber } from './vietnamese.ts';

export const goalLine = (goal: number): string => `Mục tiêu: ${formatNumber(goal)} tim`;

export const percentOf = (progress: number): string => `${Math.round(progress * 100)}%`;
