// The wheel on air, on its own page and as a block of the screen overlay. Frames run only while something moves.
import { systemClock } from '../../../common/clock.ts';
import type { WheelSpin } from '../../../types/wheel.ts';
import type { OverlayPage } from '../../likeboard/host/blocks.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { dropLeftOvers } from '../../shared/lib/left-overs.ts';
import { isPageShown } from '../../shared/lib/page-shown.ts';
import { Confetti } from './confetti.ts';
import { WheelShow } from './show.ts';
import { tach, tiengTrung } from './sounds.ts';
import { WheelStage } from './stage.ts';

/** A stalled source must not make the lights and the drift jump. */
const LONGEST_STEP_MS = 100;

export class WheelPlayer {
  private readonly stage = new WheelStage();
  private readonly confetti = new Confetti();
  private readonly show: WheelShow;
  /** Of a preview while OBS has the wheel too: the stream would hear everything twice. */
  private isSilent = false;
  /** Undefined while no frame is asked for. */
  private lastFrameAt: number | undefined;

  constructor({ socket, editing }: OverlayPage) {
    this.show = new WheelShow({
      clock: systemClock,
      random: Math.random,
      editing,
      onChange: () => {
        this.stage.update(this.show);
        this.wake();
      },
      onBegin: ({ id }) => {
        if (this.stage.isOnScreen) socket.emit('effect-begun', { id });
      },
      onTick: () => this.sound(tach),
      onWin: () => {
        this.sound(tiengTrung);
        if (this.stage.isOnScreen) this.confetti.banPhao(this.stage.place);
      },
    });
    socket.on('connect', () => socket.emit('am-dang-ky', { trang: 'vongquay', xemTruoc: editing }));
    socket.on('am-nguon', pages => {
      this.isSilent = editing && pages['vongquay'] === true;
    });
    dropLeftOvers(socket, isDropped => this.show.drop(isDropped));
    socket.on('vong-quay', state => this.show.takeState(state));
    socket.on('vong-quay-quay', spin => this.show.nhanLuot(spin));
    socket.on('vong-quay-ket-thuc', () => this.show.endNow());
    socket.on('effects-seen', ({ ids }) => isPageShown() || this.show.dropSeen(ids));
    // The overlay shows and hides its block without a word.
    new ResizeObserver(() => this.wake()).observe(this.stage.root);
    Object.assign(globalThis, { BanhXe: this.stage.renderer });
  }

  /** Queues a spin as if the server had announced it. */
  _nhan(spin: WheelSpin): void {
    this.show.nhanLuot(spin);
  }

  private sound(play: () => void): void {
    if (this.show.config?.amThanh && !this.isSilent && this.stage.isOnScreen) play();
  }

  private get hasMotion(): boolean {
    return this.stage.isOnScreen || this.show.frame.dangQuay || this.confetti.isFlying;
  }

  private wake(): void {
    if (this.lastFrameAt !== undefined || !this.hasMotion) return;
    this.lastFrameAt = systemClock.steady();
    requestAnimationFrame(this.onFrame);
  }

  private readonly onFrame = (): void => {
    const now = systemClock.steady();
    const stepSeconds = Math.min(LONGEST_STEP_MS, now - (this.lastFrameAt ?? now)) / 1000;
    guarded('wheel', () => {
      this.confetti.vePhao(stepSeconds);
      this.show.advance(stepSeconds);
      if (this.stage.isOnScreen) this.stage.draw(this.show);
    });
    this.lastFrameAt = this.hasMotion ? now : undefined;
    if (this.lastFrameAt !== undefined) requestAnimationFrame(this.onFrame);
  };
}
