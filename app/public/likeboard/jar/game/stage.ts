// The elements with which turns are played: station, rope, claw, aircraft, sparkles, label, and the jar's badge.
import { type Box, box } from '../../../../common/box.ts';
import { gameArtOf } from '../../../../common/jar/artwork.ts';
import { NEO } from '../../../../common/jar/geometry.ts';
import { clamp } from '../../../../common/numbers.ts';
import type { JarGameLevel } from '../../../../types/jar.ts';
import { byId, el } from '../../../shared/lib/dom.ts';
import { setImage } from '../../../shared/lib/picture.ts';
import { restartAnimation } from '../../../shared/lib/restart-animation.ts';
import { formatNumber } from '../../../shared/lib/vietnamese.ts';
import type { JarFrame, Point } from '../shape/frame.ts';
import type { TurnScript } from './beads-of-turn.ts';
import { type ArmPose, ClawRun, type ClawScenery } from './claw-run.ts';
import { FlightRun, type FlightScenery } from './flight-run.ts';
import { type Burst, CO_CAP, type Run, type Scenery } from './run.ts';
import type { Stage } from './turn-queue.ts';

const EDGE_PIXELS = 8;

const px = (length: number) => `${length}px`;

/**
 * Each start gathers closures over the elements into a scenery and gives it to a run, which calls
 * them frame by frame. Arm, aircraft, sparks and labels are children of the layer, so emptying it
 * removes them together. The jar and the two mark pictures belong to the page and are only
 * altered, so what a turn did to them has to be undone one by one.
 */
export class GameStage implements Stage {
  private readonly layer = byId('tc-san');
  private readonly jar = byId('hu-than');
  private readonly badge = byId('hu-khien-nhan');
  private readonly station = byId<HTMLImageElement>('tg-tram-mau');
  private readonly flightLine = byId<HTMLImageElement>('tg-bay-mau');
  private readonly jarFrame: () => JarFrame | null;
  /** Held, so that the first turn of each tier finds its pictures loaded. */
  readonly pictures = ([1, 2, 3, 4] as const)
    .flatMap(tier => Object.values(gameArtOf(tier)))
    .map(src => el('img', { src }));
  /**
   * The figure on the badge now. It begins at 0, so a first report of 0 changes nothing.
   */
  private stolenCoins = 0;

  constructor(jarFrame: () => JarFrame | null) {
    this.jarFrame = jarFrame;
  }

  /**
   * Both checks come before any scenery is built, because building one already adds elements and
   * marks the picture's parent, and only the run's clear takes that away. On null the queue
   * settles the turn unplayed.
   */
  start(turn: TurnScript): Run | null {
    const frame = this.jarFrame();
    const isReturn = turn.phe === 'cuu';
    if (!frame || (isReturn ? this.flightLine : this.station).parentElement!.hidden) return null;
    return isReturn
      ? new FlightRun(turn, frame, this.flightScenery(turn.cap))
      : new ClawRun(turn, frame, this.clawScenery(turn.cap));
  }

  showStolenCoins(coins: number): void {
    // NaN becomes 0, and so does a negative sum: 12.6 shows as 13, -3 as 0.
    const whole = Math.max(0, Math.round(coins) || 0);
    // The same figure again must not restart the badge's animation.
    if (whole === this.stolenCoins) return;
    this.stolenCoins = whole;
    byId('hu-khien-so').textContent = formatNumber(whole);
    this.badge.hidden = whole === 0;
    restartAnimation(this.badge, 'nay');
  }

  private clawScenery(tier: JarGameLevel): ClawScenery {
    const { station } = this;
    const art = NEO[tier].station;
    station.src = gameArtOf(tier).station;
    // Tiers may differ in proportions, so the height follows from the width: 200 wide with art of
    // 400 by 300 gives 150. It is set before the measurer below reads the picture's size.
    station.height = Math.round((station.width * art.height) / art.width);
    // Scaling by tier then leaves the picture's foot and the column of the rope where they are.
    station.style.transformOrigin = `${art.ropeX * 100}% 100%`;
    const measure = this.measurer(station);
    return {
      ...this.scenery(station, 'trom'),
      arm: this.addArm(tier),
      // The styles are written before the measuring, so the box returned already holds this
      // frame's lift and scale. The lift stands before the scale in the transform and is therefore
      // not multiplied by it.
      station(opacity, lift) {
        station.style.opacity = String(opacity);
        station.style.transform = `translateY(${-lift}px) scale(${CO_CAP[tier]})`;
        return measure();
      },
      shakeJar: () => this.jar.classList.add('rung'),
    };
  }

  /**
   * Rope and claw are children of one arm, so its single rotation swings both, and the claw needs
   * only a shift along the rope in the arm's own axes.
   */
  private addArm(tier: JarGameLevel): (pose: ArmPose) => void {
    const { openClaw, closedClaw } = gameArtOf(tier);
    const rope = el('div', { className: 'tg-day' });
    const claw = el('img', { className: 'tg-dau', alt: '' });
    const arm = el('div', { className: `tg-tay cap-${tier}` }, rope, claw);
    this.layer.append(arm);
    return ({ origin: [x, y], angle, ropeLength, clawWidth, isClosed, opacity }) => {
      arm.style.transform = `translate(${x}px, ${y}px) rotate(${angle}rad)`;
      arm.style.opacity = String(opacity);
      rope.style.height = px(ropeLength + 2);
      claw.style.width = px(clawWidth);
      // The shift to the left puts the claw's hanging point on the rope: a hangX of 0.5 and a
      // width of 80 give -40px.
      claw.style.transform = `translate(${-NEO[tier].claw.hangX * clawWidth}px, ${ropeLength}px)`;
      setImage(claw, isClosed ? closedClaw : openClaw);
    };
  }

  /**
   * The picture on the page serves only as a mark for height and size; what flies is a new element
   * on the layer. It gets no tier scale here, because the run has already multiplied the width by
   * it, whereas the station is scaled in its transform.
   */
  private flightScenery(tier: JarGameLevel): FlightScenery {
    const aircraft = el('img', { className: `tg-bay cap-${tier}`, alt: '' });
    setImage(aircraft, gameArtOf(tier).aircraft);
    this.layer.append(aircraft);
    const measure = this.measurer(this.flightLine);
    return {
      ...this.scenery(this.flightLine, 'cuu'),
      measure: () => ({ line: measure(), pageWidth: window.innerWidth }),
      aircraft({ x, y, width }, tiltDegrees) {
        aircraft.style.width = px(width);
        aircraft.style.transform = `translate(${x}px, ${y}px) rotate(${tiltDegrees}deg)`;
      },
      lightJar: () => this.jar.classList.add('sang'),
    };
  }

  /** When the jar or the picture's block is switched off in mid-turn, the turn goes on unseen. */
  private measurer(picture: HTMLImageElement): () => Box {
    // Stands in until a first real box has been measured.
    let last = box(0, 0, picture.width, picture.height);
    return () => {
      const { x, y, width, height } = picture.getBoundingClientRect();
      // Hiding goes by visibility, which keeps the layout, so the picture can still be measured
      // and shown again in a later frame.
      const isSeen = width > 0 && this.jarFrame() !== null;
      this.layer.style.visibility = isSeen ? '' : 'hidden';
      picture.style.visibility = this.layer.style.visibility;
      // A picture that is not laid out measures 0 by 0. Keeping the last real box spares the run a
      // size of nothing at the page's corner.
      if (width > 0) last = box(x, y, width, height);
      return last;
    };
  }

  private scenery(picture: HTMLImageElement, side: TurnScript['phe']): Scenery {
    picture.parentElement!.classList.add('dang-dien');
    return {
      burst: burst => this.hat(burst),
      label: (text, at) => this.addLabel(text, at, side),
      clear: () => {
        // Empties the whole shared layer, so it has to run before the next turn starts, as the
        // queue does. Sparks still in motion go too; their later remove then does nothing.
        this.layer.replaceChildren();
        this.jar.classList.remove('rung', 'sang');
        // Drops the opacity, transform, origin and visibility that the turn wrote inline.
        picture.removeAttribute('style');
        picture.parentElement!.classList.remove('dang-dien');
      },
    };
  }

  private addLabel(text: string, [x, y]: Point, side: TurnScript['phe']): void {
    const label = el('div', { className: `tg-nhan ${side}`, css: { top: px(y) } }, text);
    // The label must be in the page before its offsetWidth can be read.
    this.layer.append(label);
    const left = side === 'cuu' ? x - label.offsetWidth / 2 : x;
    // Keeps the label off both edges: on a page 1000 wide, a label of 200 starts between 8 and
    // 792.
    label.style.left = px(clamp(left, EDGE_PIXELS, window.innerWidth - label.offsetWidth - EDGE_PIXELS));
  }

  private hat({ at: [x, y], count, radius, signs }: Burst): void {
    for (let index = 0; index < count; index++) {
      // Even shares of the circle, each turned by up to 0.4 radians more: two sparks start from 0
      // and from half a turn.
      const angle = (2 * Math.PI * index) / count + Math.random() * 0.4;
      // Between 0.6 and 1.2 of the radius, so 18 gives 10.8 to 21.6 pixels.
      const distance = radius * (0.6 + Math.random() * 0.6);
      const spark = el(
        'span',
        { className: 'tg-hat', css: { left: px(x), top: px(y) } },
        signs[index % signs.length]!,
      );
      const away = `translate(${Math.cos(angle) * distance}px, ${Math.sin(angle) * distance}px) scale(1)`;
      const timing = { duration: 700 + Math.random() * 300, easing: 'cubic-bezier(.16, .84, .3, 1)' };
      this.layer.append(spark);
      // Each spark removes itself when it has faded; otherwise they would pile up on the layer
      // until the turn is cleared.
      spark.animate({ transform: ['translate(0) scale(0.3)', away], opacity: [1, 0] }, timing).onfinish =
        () => spark.remove();
    }
  }
}
