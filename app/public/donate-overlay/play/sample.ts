// The card that loops in a setup page's preview while nothing plays.
import { SAMPLE_QUIZ } from '../../../common/donations/sample-quiz.ts';
import type { DonationItem } from '../../../types/donations.ts';

const MAU_MS = 10_000;
const REST_MS = 1200;

const SAMPLE = {
  donorName: 'Bạn dễ thương',
  chucVu: 'Trụ trì',
  tts: false,
  voice: '',
  type: 'thanks',
  amount: 50_000,
  message: 'Chúc idol live thật vui nha! 💖',
  options: {},
  durationMs: MAU_MS - REST_MS,
  paused: false,
} as const;

const MAU_LOAI: Partial<DonationItem>[] = [
  { type: 'quiz', amount: 30_000, message: 'Đoán đúng có quà không idol ơi?', ...SAMPLE_QUIZ },
  { type: 'voice', amount: 20_000, message: 'Lời nhắn này sẽ được đọc to trên live 🎙️' },
];

export class SampleLoop {
  private mauLoai = 'thanks';
  private mauBatDau = Number.NEGATIVE_INFINITY;

  choose(type: string): void {
    this.mauLoai = type || 'thanks';
    this.mauBatDau = Number.NEGATIVE_INFINITY;
  }

  itemAt(now: number): DonationItem {
    // The server's clock, once it is known, may lie before the loop's start.
    if (Math.abs(now - this.mauBatDau) > MAU_MS) this.mauBatDau = now;
    return {
      ...SAMPLE,
      ...MAU_LOAI.find(({ type }) => type === this.mauLoai),
      id: `mau-${this.mauLoai}-${this.mauBatDau}`,
      startedAt: this.mauBatDau,
    };
  }
}
