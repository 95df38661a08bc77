import type { JarFrame } from '../shape/frame.ts';
import { MOUTH_SHARE } from '../shape/gift-size.ts';
import type { JarGeometry } from '../shape/outlines.ts';
import { Wall } from './wall.ts';

export interface PageSize {
  width: number;
  height: number;
}

/** What the beads move in: one jar at one place of one page. */
export class Scene {
  readonly geometry: JarGeometry;
  readonly frame: JarFrame;
  readonly page: PageSize;
  readonly wall: Wall;
  /** 1 on a page whose short side is 1080. */
  readonly pageScale: number;

  constructor(geometry: JarGeometry, frame: JarFrame, page: PageSize) {
    this.geometry = geometry;
    this.frame = frame;
    this.page = page;
    this.wall = new Wall(geometry, frame);
    this.pageScale = Math.min(page.width, page.height) / 1080;
  }

  /** Scaling the block changes the room in the jar, not the beads, as long as they pass its mouth. */
  radiusOnScreen(goc: number): number {
    return Math.min(goc * this.pageScale, MOUTH_SHARE * this.geometry.nuaMieng * this.frame.s);
  }
}
