/*
 * Supplies the speech for a donation by its id, fetching it from the cloud and keeping a bounded
 * number of recordings as promises. The id is matched against the test item, then the held
 * donation, and that choice decides the cloud path.
 */
import { remembered } from '../../common/again.ts';
import { congDucCua, mucCua } from '../../common/donations/merit.ts';
import type { DonationItem } from '../../types/donations.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { UserError } from '../core/http.ts';
import { type DonateCloud, eventPath } from './donate-cloud.ts';
import type { DonorPage } from './donor-page.ts';
import type { Relay } from './relay-parts.ts';

const KEPT_RECORDINGS = 12;

function samplePath({ look, profile }: DonorPage, { muc, amount, voice, type }: DonationItem): string {
  // A tier set on the item wins, including tier 0; only without one is it worked out from the
  // amount and the page's settings.
  const tier = muc ?? mucCua(congDucCua(profile?.congDuc), amount);
  const query = { bo: look.bo, muc: String(tier), so: String(amount), giong: voice, loai: type };
  return `/tieng-mau?${new URLSearchParams(query)}`;
}

/** The cloud's voice recordings. Anybody may ask, so only that of the held or the test item is ever fetched. */
export class Voices {
  private readonly kept = new BoundedMap<string, Promise<Uint8Array>>(KEPT_RECORDINGS);
  private readonly recording: (id: string, path: string) => Promise<Uint8Array>;

  constructor(cloud: DonateCloud) {
    this.recording = remembered((_id, path) => cloud.donateAmThanh(path), this.kept);
  }

  /**
   * A held donation without tts is refused with 404, just like an unknown id.
   */
  async of(id: string, { page, memory }: Relay, testItem: DonationItem | null): Promise<Uint8Array> {
    if (testItem?.id === id) return this.recording(id, samplePath(page, testItem));
    const event = memory.record.active?.event;
    if (event?.id === id && event.tts) return this.recording(id, eventPath(id, 'tieng'));
    throw new UserError(404, 'Lượt này không có giọng đọc.');
  }

  forget(): void {
    this.kept.clear();
  }
}
