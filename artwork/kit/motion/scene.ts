// An animation as cut-out pictures with moves, and its sampling into one placement per frame.
import { blank, contextOf, cropped, type Picture, paintedBox } from '../canvas.ts';
import type { Box, Point } from '../shapes.ts';
import { type Move, poseAt } from './moves.ts';

/** A picture and the box that it fills in the scene at rest. */
export interface Cutout extends Box {
  picture: Picture;
  /** Soft light, which a palette would cut into bands. */
  fullColour?: boolean;
}

/** Something that moves. A joint without a picture carries the actors that name it as their parent. */
export interface Joint {
  /** The point of the scene about which it turns and scales; an actor's default is its middle. */
  pivot?: Point;
  moves?: readonly Move[];
  parent?: Joint;
}

export interface Actor extends Joint {
  cutout: Cutout;
  /** The image key under which a player replaces the picture. */
  slot?: string;
  /** The corners, in the picture's own pixels, of the part that shows. */
  clip?: (seconds: number) => readonly Point[];
}

export interface Scene {
  width: number;
  height: number;
  seconds: number;
  fps: number;
  /** Back to front. */
  actors: readonly Actor[];
}

/** Where an actor's own pixels lie at one moment. */
export interface Placement {
  alpha: number;
  transform: [a: number, b: number, c: number, d: number, tx: number, ty: number];
  clipPath?: string;
}

/** Trims a layer as large as the scene to what is drawn on it. `density` is its pixels per scene unit. */
export function cutOut(layer: Picture, density = 1): Cutout {
  const { x, y, width, height } = paintedBox(layer);
  // A clear pixel all round lets a turned picture keep a smooth edge.
  const picture = cropped(layer, { x: x - 1, y: y - 1, width: width + 2, height: height + 2 });
  const size = { width: picture.width / density, height: picture.height / density };
  return { picture, x: (x - 1) / density, y: (y - 1) / density, ...size };
}

/** The same picture with its middle elsewhere; a file holds it once. */
export function placed(cutout: Cutout, x: number, y: number, scale = 1): Cutout {
  const [width, height] = [cutout.width * scale, cutout.height * scale];
  return { ...cutout, x: x - width / 2, y: y - height / 2, width, height };
}

/** An empty box that a player fills with a name or a photo. */
export function slot(key: string, box: Box, joint: Joint = {}): Actor {
  return { ...joint, slot: key, cutout: { ...box, picture: blank(box.width, box.height) } };
}

function pivotOf(joint: Joint | Actor): Point {
  if (joint.pivot || !('cutout' in joint)) return joint.pivot ?? [0, 0];
  return [joint.cutout.x + joint.cutout.width / 2, joint.cutout.y + joint.cutout.height / 2];
}

function placeJoint(joint: Joint | undefined, seconds: number): { matrix: DOMMatrix; alpha: number } {
  if (!joint) return { matrix: new DOMMatrix(), alpha: 1 };
  const parent = placeJoint(joint.parent, seconds);
  const pose = poseAt(joint.moves ?? [], seconds);
  const [x, y] = pivotOf(joint);
  const matrix = parent.matrix
    .translate(x + pose.x, y + pose.y)
    .rotate((pose.turn * 180) / Math.PI)
    .scale(pose.scaleX, pose.scaleY)
    .translate(-x, -y);
  return { matrix, alpha: parent.alpha * Math.min(1, Math.max(0, pose.alpha)) };
}

export function placementOf(actor: Actor, seconds: number): Placement {
  const { picture, x, y, width, height } = actor.cutout;
  const { matrix, alpha } = placeJoint(actor, seconds);
  const { a, b, c, d, e, f } = matrix.translate(x, y).scale(width / picture.width, height / picture.height);
  const corners = alpha > 0 ? actor.clip?.(seconds) : undefined;
  const clipPath = corners && `M ${corners.map(point => point.map(Math.round).join(' ')).join(' L ')} Z`;
  return { alpha, transform: [a, b, c, d, e, f], ...(clipPath && { clipPath }) };
}

/** Paints one moment of the scene, `density` pixels to the unit. */
export function still(scene: Scene, seconds: number, density = 1): Picture {
  const picture = blank(scene.width * density, scene.height * density);
  const context = contextOf(picture);
  context.imageSmoothingQuality = 'low';
  for (const actor of scene.actors) {
    const { alpha, transform, clipPath } = placementOf(actor, seconds);
    if (alpha === 0) continue;
    context.save();
    context.scale(density, density);
    context.transform(...transform);
    context.globalAlpha = alpha;
    if (clipPath) context.clip(new Path2D(clipPath));
    context.drawImage(actor.cutout.picture, 0, 0);
    context.restore();
  }
  return picture;
}

export function frameTimes(scene: Scene): number[] {
  return Array.from({ length: Math.round(scene.seconds * scene.fps) }, (_, frame) => frame / scene.fps);
}

/** Moments of the scene in rows of three, to be looked at. */
export function strip(scene: Scene, moments: readonly number[], density = 0.5): Picture {
  const [width, height] = [scene.width * density, scene.height * density];
  const picture = blank(width * 3, height * Math.ceil(moments.length / 3));
  for (const [index, seconds] of moments.entries()) {
    contextOf(picture).drawImage(
      still(scene, seconds, density),
      (index % 3) * width,
      Math.floor(index / 3) * height,
    );
  }
  return picture;
}
