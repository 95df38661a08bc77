// The window bridge: pages ask the server for a window, and the server asks the shell here. Without a shell every
// answer is false. The shell loads this file before a patch is active, so it imports only the release flags.
import { phatHanh } from './phat-hanh.ts';

/** Each answers at once whether it was done. */
export interface WindowActions {
  bangDieuKhien(): boolean;
  thietLap(): boolean;
  duaStudioLen(): boolean;
  moStudio(url: string): boolean;
}

function attempt(action: () => boolean | undefined): boolean {
  try {
    return Boolean(action());
  } catch (error) {
    console.error('[cua-so]', error);
    return false;
  }
}

export class WindowBridge {
  private readonly actions: Partial<WindowActions> = {};
  private readonly hasStudio: boolean;

  constructor({ studioTrongApp }: typeof phatHanh) {
    this.hasStudio = studioTrongApp;
  }

  dangKy(given: Partial<WindowActions>): void {
    Object.assign(this.actions, given);
  }

  moBangDieuKhien = (): boolean => attempt(() => this.actions.bangDieuKhien?.());
  moThietLap = (): boolean => attempt(() => this.actions.thietLap?.());
  duaStudioLen = (): boolean => this.hasStudio && attempt(() => this.actions.duaStudioLen?.());
  moStudio = (url: string): boolean => this.hasStudio && attempt(() => this.actions.moStudio?.(url));
  coStudio = (): boolean => this.hasStudio && this.actions.moStudio !== undefined;
}

export const cuaSo = new WindowBridge(phatHanh);
