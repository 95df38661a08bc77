/*
 * Holds the room-entry state and the id of the open rule for the whole panel. Edits go through the
 * inherited luu, while opening a rule changes nothing stored: it tells the openers and then
 * redraws.
 */
import type {
  PoolClip,
  RoomEntryConfig,
  RoomEntryPatch,
  RoomEntryRule,
  RoomEntryRuleDraft,
  RoomEntryState,
} from '../../../types/room-entry.ts';
import { callApi } from '../../shared/lib/api.ts';
import { ConfigStore } from '../../shared/lib/config-store.ts';

export class EntryStore extends ConfigStore<RoomEntryState, RoomEntryPatch> {
  /** The id of the one rule whose card is open. */
  moRong: string | null = null;
  private readonly openers: (() => void)[] = [];

  constructor() {
    super('/api/vao-phong', 'Không lưu được cài đặt');
  }

  get dsLuat(): RoomEntryRule[] {
    return this.config?.quyTac ?? [];
  }

  clipOf({ videoId }: RoomEntryRule): PoolClip | undefined {
    return this.st?.khoVideo.find(({ id }) => id === videoId);
  }

  onOpen(hear: () => void): void {
    this.openers.push(hear);
  }

  open(ruleId: string | null): void {
    // Opening the open rule again is a no-op, so it causes no second redraw.
    if (ruleId === this.moRong) return;
    this.moRong = ruleId;
    for (const hear of this.openers) hear();
    this.veTatCa();
  }

  suaLuat(id: string, changes: RoomEntryRuleDraft): Promise<RoomEntryConfig | null> {
    // The patch is a function, so the new list is built from the config that luu passes in and not
    // from the rule a card was drawn with.
    return this.luu(({ quyTac }) => ({
      quyTac: quyTac.map(rule => (rule.id === id ? { ...rule, ...changes } : rule)),
    }));
  }

  /** Asks for a test once all that was edited before it is stored. */
  async rehearse<Reply>(path: string, body: object, fallback: string) {
    // Without this wait the server could play the rule as it was before the last edit.
    await this.saved;
    return callApi<Reply>(`/api/vao-phong/${path}`, { body, fallback });
  }
}
