import { databaseTimeMs } from '../../../common/database-time.ts';
import type { CloudBackupEntry } from '../../../types/cloud.ts';

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** "26/08/2026 22:11" in local time, from an ISO time or from one that a database wrote. */
export function gioMay(value: string | null | undefined): string {
  if (!value) return '—';
  const text = String(value);
  const at = new Date(text.includes('T') ? text : databaseTimeMs(text));
  if (Number.isNaN(at.getTime())) return text;
  const day = `${twoDigits(at.getDate())}/${twoDigits(at.getMonth() + 1)}/${at.getFullYear()}`;
  return `${day} ${twoDigits(at.getHours())}:${twoDigits(at.getMinutes())}`;
}

/** "3 luật · 1 overlay — STUDIO-PC" */
export function backupLine({ summary, deviceName, note }: CloudBackupEntry): string {
  const counts = {
    luật: summary?.triggerRules,
    'ô deck': summary?.deckSlots,
    overlay: summary?.overlayChannels,
  };
  const contents = Object.entries(counts).flatMap(([what, count]) => (count ? `${count} ${what}` : []));
  return [contents.join(' · ') || 'Không có mục nào', deviceName, note].filter(Boolean).join(' — ');
}
