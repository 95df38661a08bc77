// SVGA 2.0: one protobuf message, deflated. Players do not tween, so every frame of every sprite is written.
import type { Picture } from '../canvas.ts';
import { type Bytes, encode } from '../studio.ts';
import { type Actor, frameTimes, type Placement, placementOf, type Scene } from './scene.ts';

/**
 * Seven bits to a byte, lowest first, with the high bit set while more follow: 300 becomes 172, 2.
 * The value must be whole and not negative.
 */
function varint(value: number): number[] {
  return value < 128 ? [value] : [(value & 127) | 128, ...varint(value >>> 7)];
}

/**
 * The low three bits of a tag hold the wire type, here 0. Field numbers must stay below 16 for the
 * tag to fit one byte.
 */
const whole = (field: number, value: number): number[] => [field << 3, ...varint(value)];

const float = (field: number, value: number): number[] => [
  (field << 3) | 5,
  ...new Uint8Array(Float32Array.of(value).buffer),
];

/**
 * The length counts encoded bytes, so the parts are flattened first.
 */
function nested(field: number, ...parts: number[][]): number[] {
  const body = parts.flat();
  return [(field << 3) | 2, ...varint(body.length)].concat(body);
}

const text = (field: number, value: string): number[] => nested(field, [...new TextEncoder().encode(value)]);

/** Fewer binary digits deflate better, and no eye sees them. */
const coarse = (value: number, steps: number): number => Math.round(value * steps) / steps;

function frameMessage({ width, height }: Picture, { alpha, transform, clipPath }: Placement): number[] {
  const layout = nested(2, float(3, width), float(4, height));
  // A hidden frame is still written, to keep later frames at their index; the missing alpha reads
  // as 0.
  if (alpha === 0) return nested(2, layout);
  const [a, b, c, d, tx, ty] = transform;
  // Players read an `a` or `d` of exactly 0 as 1.
  const linear = [coarse(a, 4096) || 1e-4, coarse(b, 4096), coarse(c, 4096), coarse(d, 4096) || 1e-4];
  // The order of the array gives the field numbers, `a` as 1 to `ty` as 6.
  const numbers = [...linear, coarse(tx, 32), coarse(ty, 32)].map((value, index) => float(index + 1, value));
  const clip = clipPath ? text(4, clipPath) : [];
  return nested(2, float(1, coarse(alpha, 128)), layout, nested(3, ...numbers), clip);
}

function spriteMessage(actor: Actor, key: string, times: number[]): number[] {
  const frames = times.map(seconds => frameMessage(actor.cutout.picture, placementOf(actor, seconds)));
  return nested(4, text(1, key), ...frames);
}

/** The scene as an SVGA file, for `saveFile`. */
export async function encodeSvga(scene: Scene): Promise<Bytes> {
  const times = frameTimes(scene);
  const size = [float(1, scene.width), float(2, scene.height)];
  const fields = [text(1, '2.0'), nested(2, ...size, whole(3, scene.fps), whole(4, times.length))];
  // Keyed by the picture object, so actors that share one store it once, under the key from the
  // first of them.
  const keys = new Map<Picture, string>();
  for (const { cutout, slot } of scene.actors) {
    if (keys.has(cutout.picture)) continue;
    const key = slot ?? `layer_${keys.size}`;
    const png = await encode(cutout.picture, 'png', { palette: !cutout.fullColour });
    keys.set(cutout.picture, key);
    fields.push(nested(3, text(1, key), nested(2, [...png])));
  }
  // Sprites keep the actors' order, back to front, and need the finished `keys`.
  fields.push(...scene.actors.map(actor => spriteMessage(actor, keys.get(actor.cutout.picture)!, times)));
  const message = new Blob(fields.map(field => Uint8Array.from(field)));
  // Here 'deflate' means the zlib format, with header and checksum.
  return new Response(message.stream().pipeThrough(new CompressionStream('deflate'))).bytes();
}
