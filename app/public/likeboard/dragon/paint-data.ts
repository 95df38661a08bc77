// What lies between the back and the front layers: photos, names, numbers and the bar.
import { DRAGON_BOXES, DRAGON_ROWS, DRAGON_TEXTS, PODIUM_SLOTS } from '../../../common/likeboard/geometry.ts';
import { PODIUM_ORDER, type PodiumRank } from '../../../common/likeboard/podium.ts';
import type { RankedViewer } from '../../../types/likeboard.ts';
import { goalLine } from '../../shared/lib/like-texts.ts';
import { initialOf } from '../../shared/lib/picture.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { type BoardData, clean, listedViewers } from './board-data.ts';
import { goldText, plainText, withStops } from './lettering.ts';

type Context = CanvasRenderingContext2D;

/** Loaded photos, by viewer id. */
export type Avatars = ReadonlyMap<string, HTMLImageElement>;

interface Circle {
  x: number;
  y: number;
  radius: number;
}

const RANK_COLOURS: Record<number, string> = { 1: '#6e3447', 2: '#254b78' };
const BAR_STOPS = [
  [0, '#fff8ff'],
  [0.35, '#ff72c7'],
  [1, '#e50968'],
] as const;

const countText = (count: number): string => formatNumber(Math.round(count));

/**
 * Uses the last two words at most, so "Một Hai Ba" gives the initials of "Hai" and "Ba". A blank
 * name gives an empty text.
 */
const initialsOf = (name: string): string => (name.match(/\S+/g) ?? []).slice(-2).map(initialOf).join('');

function traceCircle(context: Context, { x, y, radius }: Circle): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
}

function drawAvatar(
  context: Context,
  circle: Circle,
  rank: number,
  name: string,
  photo?: HTMLImageElement,
): void {
  const { x, y, radius } = circle;
  context.save();
  // This path serves twice: as the clip for photo or initials, and as the shape that `fill` paints
  // when there is no photo.
  traceCircle(context, circle);
  context.clip();
  if (photo) {
    // Cuts the largest centred square, so the photo is not distorted: from 640 × 480 it takes 480
    // × 480, starting 80 from the left.
    const side = Math.min(photo.width, photo.height);
    const [left, top] = [(photo.width - side) / 2, (photo.height - side) / 2];
    context.drawImage(photo, left, top, side, side, x - radius, y - radius, 2 * radius, 2 * radius);
  } else {
    const diagonal = context.createLinearGradient(x - radius, y - radius, x + radius, y + radius);
    context.fillStyle = withStops(diagonal, [
      [0, RANK_COLOURS[rank] ?? '#653c31'],
      [1, '#1f1425'],
    ]);
    context.fill();
    plainText(context, initialsOf(name), { x, y, size: 0.56 * radius, maxWidth: 1.6 * radius }, '#fff6e8');
  }
  context.restore();
}

/**
 * A place without a viewer is still drawn, with a waiting text, a count of 0 and a circle without
 * initials.
 */
function drawSlot(
  context: Context,
  rank: PodiumRank,
  viewer: RankedViewer | undefined,
  avatars: Avatars,
): void {
  const { avatar, name: plate } = PODIUM_SLOTS[rank];
  // `share` is the height within the nameplate, from 0 at its top to 1 at its bottom; the name
  // sits at 0.37 and the count at 0.71.
  const line = (share: number, size: number) => ({
    x: plate.x + plate.width / 2,
    y: plate.y + share * plate.height,
    maxWidth: 0.82 * plate.width,
    size,
  });
  drawAvatar(context, avatar, rank, viewer?.name ?? '', viewer && avatars.get(viewer.id));
  plainText(context, viewer?.name ?? 'Chờ người tham gia', line(0.37, 26), '#fff9f1');
  plainText(context, countText(viewer?.likes ?? 0), line(0.71, 29), '#fff1b1');
}

function drawRow(
  context: Context,
  row: number,
  { id, rank, name, likes }: RankedViewer,
  avatars: Avatars,
): void {
  // The centre line of the row, since both the circle and the texts are placed by their middle.
  const y = DRAGON_BOXES.row.y + row * DRAGON_ROWS.step + DRAGON_BOXES.row.height / 2;
  plainText(context, String(rank), { x: 222, y, size: 26, maxWidth: 58 }, '#fff3d4');
  drawAvatar(context, { x: 294, y, radius: 23 }, rank, name, avatars.get(id));
  // One pixel wider than the photo. The 2-pixel stroke covers radius 23 to 25 and so hides the
  // edge of the clip. It must follow `drawAvatar`, whose clip has been lifted by then.
  traceCircle(context, { x: 294, y, radius: 24 });
  Object.assign(context, { strokeStyle: '#ffd57c', lineWidth: 2 }).stroke();
  plainText(context, name, { x: 344, y, size: 26, maxWidth: 332, align: 'left' }, '#fff7ef');
  plainText(context, countText(likes), { x: 815, y, size: 29, maxWidth: 140, align: 'right' }, '#fff0b0');
}

function drawBar(context: Context, { totalLikes, goal }: BoardData): void {
  // Without a goal the division below would have no meaning, and without likes there is nothing to
  // fill.
  if (goal === 0 || totalLikes === 0) return;
  const { x, y, width, height } = DRAGON_BOXES.bar;
  context.save();
  context.beginPath();
  const radius = height / 2;
  // Two half circles, joined by straight lines, make a bar with round ends. The clip gives the
  // fill its round left end at whatever length it has.
  context.arc(x + radius, y + radius, radius, Math.PI / 2, -Math.PI / 2);
  context.arc(x + width - radius, y + radius, radius, -Math.PI / 2, Math.PI / 2);
  context.clip();
  context.fillStyle = withStops(context.createLinearGradient(0, y, 0, y + height), BAR_STOPS);
  // 750 likes of 1000 fill three quarters of the width; likes beyond the goal stop at the full
  // bar.
  context.fillRect(x, y, Math.min(1, totalLikes / goal) * width, height);
  context.restore();
}

export function drawData(context: Context, input: unknown, avatars: Avatars = new Map()): void {
  // Input is cleaned here too, because `draw` hands on whatever its caller gave. From here on
  // `top` is sorted and the numbers are filled in.
  const data = clean(input);
  for (const rank of PODIUM_ORDER) {
    // Matched by rank and not by position, so a missing rank leaves its own place empty. If two
    // viewers share a podium rank, the first in the list gets the place.
    const viewer = data.top.find(viewer => viewer.rank === rank);
    drawSlot(context, rank, viewer, avatars);
  }
  for (const [row, viewer] of listedViewers(data).entries()) drawRow(context, row, viewer, avatars);
  drawBar(context, data);
  goldText(context, data.title, { ...DRAGON_TEXTS.title, size: 72 });
  goldText(context, countText(data.totalLikes), { ...DRAGON_TEXTS.total, size: 48 });
  plainText(context, goalLine(Math.round(data.goal)), { ...DRAGON_TEXTS.goal, size: 30 }, '#fff9ee');
}

/**
 * Kept apart from `drawData` because the figures belong on top of the podium frames, which are
 * drawn after the data.
 */
export function drawRanks(context: Context): void {
  for (const rank of PODIUM_ORDER)
    goldText(context, String(rank), {
      ...PODIUM_SLOTS[rank].figure,
      size: rank === 1 ? 38 : 32,
      maxWidth: 58,
    });
}
