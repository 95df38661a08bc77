// The banner's two canvases: light and fireworks behind it, sparks and hearts in front.
import { clamp } from '../../../common/numbers.ts';
import type { IsCurrent } from '../../../common/waiting.ts';
import { byId } from '../../shared/lib/dom.ts';
import { freshCanvas, screenPen } from '../../shared/lib/screen-canvas.ts';
import { napAnh } from '../stage/loading.ts';
import { type Firework, GOLD, type Mark, Particles, PINK, type Spot } from './particles.ts';
import { ANH_DUNG_CHUNG } from './pictures.ts';
import { diamondSprite, glowSprite, heartSprite, pillarSprite } from './sprites.ts';
import { anhTimBac, type Rise } from './turn.ts';

/**
 * Long enough for the pillar, which has faded out 4520 ms after the burst. With a burst at 2000
 * ms, the last frame is asked for just before 6920 ms.
 */
const RUN_AFTER_BURST_MS = 4920;
const FLASH_MS = 340;
const FLYERS = [
  ['tc-bay-anh-trai', PINK],
  ['tc-bay-anh-phai', GOLD],
] as const;
const CANVASES = ['tc-canvas-sau', 'tc-canvas-truoc'] as const;

type Pen = CanvasRenderingContext2D;
type Pictures = Partial<Record<Mark['shape'] | 'glint', HTMLImageElement | undefined>>;

/**
 * Shared by the whole module, so one loop at a time can be cancelled. stopEffects has to run
 * before another loop starts.
 */
let rafId = 0;

/** Also gives back the memory of two page-sized bitmaps. */
export function stopEffects(): void {
  cancelAnimationFrame(rafId);
  for (const id of CANVASES) freshCanvas(id);
}

export async function chayCanvasHieuUng(rise: Rise, isCurrent: IsCurrent): Promise<void> {
  const shared = ANH_DUNG_CHUNG;
  const urls = [shared.heart3d, shared.heartMe, shared.star, shared.glint, anhTimBac(rise.newTier)];
  // The results come in the order of urls, so the two lists must be changed together.
  const [heart3d, heartMe, star, glint, badge] = await Promise.all(urls.map(napAnh));
  // The turn may have ended during loading; going on would take fresh canvases and start a loop
  // for a stage that is hidden or used by another turn.
  if (!isCurrent()) return;
  const show = new Show(rise, { heart3d, heartMe, star, glint, badge });
  const start = performance.now();
  const frame = () => {
    const ms = performance.now() - start;
    show.veKhung(ms);
    if (ms < rise.burstMs + RUN_AFTER_BURST_MS) rafId = requestAnimationFrame(frame);
  };
  rafId = requestAnimationFrame(frame);
}

function spotOf(id: string): Spot | null {
  const { x, y, width, height } = byId(id).getBoundingClientRect();
  // An element that is not laid out measures zero and has no spot. One at x 100 with width 50 has
  // its centre at 125.
  return width > 0 ? { x: x + width / 2, y: y + height / 2, width } : null;
}

function stamp(
  pen: Pen,
  picture: CanvasImageSource | undefined,
  { x, y, size, opacity, turn = 0 }: Omit<Mark, 'shape'>,
): void {
  // Skips a picture that did not load, and marks whose opacity has run past zero, so callers may
  // pass either.
  if (!picture || opacity <= 0) return;
  pen.save();
  pen.globalAlpha = opacity;
  pen.translate(x, y);
  pen.rotate(turn);
  // The origin was moved to the mark's centre, so the picture turns about its middle.
  pen.drawImage(picture, -size / 2, -size / 2, size, size);
  pen.restore();
}

class Show {
  /**
   * The sizes must stay above the two pens, because fields are set in order and penOf reads both.
   * The fallback values apply when the window reports zero.
   */
  private readonly width = innerWidth || 1080;
  private readonly height = innerHeight || 1920;
  private readonly back = this.penOf(CANVASES[0]);
  private readonly front = this.penOf(CANVASES[1]);
  private readonly rise: Rise;
  private readonly pictures: Pictures;
  private readonly particles: Particles;

  constructor(rise: Rise, pictures: Pictures) {
    this.rise = rise;
    this.pictures = pictures;
    this.particles = new Particles(rise, Math.min(this.width, this.height), Math.random);
  }

  veKhung(ms: number): void {
    const { back, front, width, height, pictures } = this;
    const { mauChinh, mauTia } = this.rise.look;
    const sinceBurst = ms - this.rise.burstMs;
    // Without a laid-out heart a stand-by spot is used: in 1080 by 1920 it is centred at 540, 806
    // and about 238 wide.
    const heart = spotOf('tc-loi-tim') ?? {
      x: width / 2,
      y: 0.42 * height,
      width: 0.22 * Math.min(width, height),
    };
    // Before the particles are advanced, so that new sparks take part in this frame's steps.
    if (this.rise.isJoin && sinceBurst < 0) this.trailFlyers();
    const { charges, sparks, shards, fireworks, hearts } = this.particles.at(ms, heart);

    back.clearRect(0, 0, width, height);
    this.drawPillar(heart, ms, sinceBurst);
    for (const firework of fireworks) this.drawFirework(firework, heart);

    front.clearRect(0, 0, width, height);
    for (const mark of charges) stamp(front, pictures[mark.shape] ?? heartSprite(mauChinh), mark);
    // Overlapping sparks add up to brighter light. The mode must be set back before the flash and
    // the shards, which are painted normally.
    front.globalCompositeOperation = 'lighter';
    for (const mark of sparks)
      stamp(front, pictures[mark.shape] ?? glowSprite(mark.colour ?? mauChinh), mark);
    front.globalCompositeOperation = 'source-over';
    // Falls from 0.92 at the burst to 0.46 after 170 ms, and is below zero past 340 ms, where
    // stamp skips it. Before the burst the formula would exceed 0.92, hence the test below.
    const flash = { ...heart, size: 4.4 * heart.width, opacity: 0.92 * (1 - sinceBurst / FLASH_MS) };
    // The two digits added are the alpha of a hex colour, so mauTia has to be in six-digit form.
    if (sinceBurst >= 0) stamp(front, glowSprite(`${mauTia}88`), flash);
    for (const mark of shards)
      stamp(front, pictures[mark.shape] ?? diamondSprite(mark.opacity > 0.5 ? '#fff' : mauChinh), mark);
    for (const mark of hearts) stamp(front, pictures[mark.shape], mark);
  }

  private penOf(id: string): Pen {
    // The bitmap follows the screen's density, but no further than 2, as its cost grows with the
    // square. The scale below lets the drawing code go on in page pixels.
    const density = Math.min(2, devicePixelRatio || 1);
    const pen = screenPen(
      freshCanvas(id, Math.round(this.width * density), Math.round(this.height * density)),
    );
    pen.scale(density, density);
    return pen;
  }

  private trailFlyers(): void {
    for (const [id, colour] of FLYERS) {
      const spot = spotOf(id);
      if (spot) this.particles.trail(spot, colour);
    }
  }

  private drawPillar(heart: Spot, ms: number, sinceBurst: number): void {
    const { look, dotPhaBac } = this.rise;
    // Rises from 60 ms before the burst to full at 220 ms after it, holds until 3820 ms and is
    // gone at 4520 ms.
    const fade = clamp(Math.min((sinceBurst + 60) / 280, (4520 - sinceBurst) / 700), 0, 1);
    // Sways between 1.2 and 1.5 heart widths, about once a second.
    const width = heart.width * (1.35 + 0.15 * Math.sin(0.006 * ms));
    this.back.globalAlpha = fade * (dotPhaBac ? 0.85 : 0.55);
    this.back.drawImage(pillarSprite(look.mauChinh, look.mauTia), heart.x - width / 2, 0, width, this.height);
    this.back.globalAlpha = 1;
  }

  private drawFirework({ points, age, colour }: Firework, heart: Spot): void {
    const ember = heartSprite(age < 0.3 ? '#fff' : colour);
    // Sizes follow the heart: at a width of 200 an ember starts at 22 pixels and shrinks towards
    // 13 as it ages.
    const scale = heart.width / 200;
    for (const { x, y } of points) {
      if (age < 0.45) stamp(this.back, this.pictures.glint, { x, y, size: 20 * scale, opacity: 1 - age });
      stamp(this.back, ember, { x, y, size: 22 * (1 - 0.4 * age) * scale, opacity: 1 - age });
    }
  }
}
