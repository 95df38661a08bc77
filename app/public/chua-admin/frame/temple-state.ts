import type { TempleAdminState, TempleControlsPatch } from '../../../types/temple.ts';
import { callerOf, notice, noticeFailure } from '../../shared/lib/setup-page/page.ts';
import { PolledState } from '../../shared/lib/setup-page/polled-state.ts';

export const callTemple = callerOf('/api/chua', 'Chưa thực hiện được.');

export class TempleState extends PolledState<TempleAdminState> {
  constructor() {
    super(callTemple);
  }

  /** True when it was saved. Otherwise the notice line says why, and the controls go back to what is saved. */
  async save(patch: TempleControlsPatch, savedText?: string): Promise<boolean> {
    try {
      await this.call('/controls', patch);
      if (savedText) notice(savedText);
      return true;
    } catch (error) {
      noticeFailure(error);
      this.repaint();
      return false;
    }
  }
}
