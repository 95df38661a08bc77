/*
 * Words the running progress and the final report of a store download.
 */
import type { StoreDownload } from '../../../types/cloud.ts';

/**
 * Rounds down, so 999 of 1000 bytes is still 99%. With a total of null or 0 it counts megabytes:
 * 3145728 bytes give 3.0MB.
 */
export function progressText(bytes: number, total: number | null): string {
  return total
    ? `Đang tải ${Math.floor((bytes * 100) / total)}%`
    : `Đang tải ${(bytes / 2 ** 20).toFixed(1)}MB`;
}

export function downloadReport(title: string, result: StoreDownload): string {
  if (!result.goi) {
    return result.daCoSan
      ? `Thư viện đã có sẵn “${title}”, không tải lại.`
      : `Đã tải “${title}” vào thư viện.`;
  }
  // With 2 new and 3 reused clips, both sentences appear.
  const [added, reused] = [result.videos.length, result.dungLai.length];
  if (added === 0) return `Thư viện đã có đủ ${reused} hiệu ứng của “${title}”, không tải thêm bản sao.`;
  const rest = reused > 0 ? ` ${reused} hiệu ứng đã có sẵn nên dùng lại, không lưu thêm bản sao.` : '';
  return `Đã thêm ${added} hiệu ứng của “${title}” vào thư viện.${rest}`;
}
