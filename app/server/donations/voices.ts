import { congDucCua, mucCua } from '../../common/donations/merit.ts';
import type { DonationItem } from '../../types/donations.ts';
import { Recordings } from '../cloud/recordings.ts';
import { UserError } from '../core/http.ts';
import { type AccountMemory, type DonateCloud, eventPath } from './relay-parts.ts';

function samplePath({ record, profile }: AccountMemory, { muc, amount, voice, type }: DonationItem): string {
  const tier = muc ?? mucCua(congDucCua(profile?.congDuc), amount);
  const query = { bo: record.bo, muc: String(tier), so: String(amount), giong: voice, loai: type };
  return `/tieng-mau?${new URLSearchParams(query)}`;
}

/** The cloud's voice recordings. Anybody may ask, so only that of the held or the test item is ever fetched. */
export class Voices {
  private readonly recordings: Recordings;

  constructor(cloud: DonateCloud) {
    this.recordings = new Recordings(path => cloud.donateAmThanh(path));
  }

  async of(id: string, memory: AccountMemory, testItem: DonationItem | null): Promise<Uint8Array> {
    if (testItem?.id === id) return this.recordings.of(samplePath(memory, testItem), id);
    const event = memory.record.active?.event;
    if (event?.id === id && event.tts) return this.recordings.of(eventPath(id, 'tieng'));
    throw new UserError(404, 'Lượt này không có giọng đọc.');
  }

  forget(): void {
    this.recordings.clear();
  }
}
