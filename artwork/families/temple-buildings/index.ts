/*
 * Renders two series of temple pictures, the levels and the building stages, and maps each output
 * name to the function that draws and saves it. Both go through one path: a builder fills a fresh
 * model, which is then photographed. The last of each series gets clouds, and the last level also
 * supplies the poster.
 */
import { Model } from '../../buildings/model.ts';
import { photograph } from '../../buildings/render.ts';
import { type Family, fitted, type Picture, paint, save, seeded, sparkle, stacked } from '../../kit/index.ts';
import { cloudBank } from '../../props/temple-clouds.ts';
import { LEVELS } from './levels.ts';
import { poster } from './poster.ts';
import { STAGES, site } from './site.ts';

const SIZE = 900;

function scene(build: (model: Model) => void, reach: number, middle: number): Picture {
  // A fixed seed for each new model makes repeated runs give the same picture.
  const chance = seeded(14);
  const model = new Model(() => chance.between(0, 1));
  build(model);
  return photograph(model, { size: [SIZE, SIZE], centre: [0, middle, 0], reach });
}

/** The last picture of each series floats on golden clouds. */
function glorified(picture: Picture): Picture {
  const glory = paint(SIZE, SIZE, pen => {
    pen.mirrored(SIZE / 2, () => cloudBank(pen, { x: 250, y: 812, turn: -0.24, scale: 0.42 }));
    cloudBank(pen, { x: SIZE / 2, y: 846, scale: 0.4 });
    for (const [x, y] of [
      [120, 190],
      [290, 90],
      [790, 130],
      [830, 330],
    ] as const)
      sparkle(pen, x, y, 34);
  });
  return stacked(picture, glory);
}

async function drawLevel(level: number): Promise<void> {
  const [build, reach] = LEVELS[level]!;
  const temple = fitted(scene(build, reach, reach * 0.45), SIZE, SIZE, 6);
  const isLast = level === LEVELS.length - 1;
  await save(`donate-overlay/chua/du-an-${level}.webp`, isLast ? glorified(temple) : temple);
  // The poster takes the temple without the clouds, since it paints its own.
  if (isLast) await save('donate-admin/poster-chua.webp', poster(temple));
}

function drawStage(stage: number): Promise<void> {
  // Reach and middle are the same for each stage and nothing is fitted afterwards, so the stages
  // stay aligned.
  const picture = scene(model => site(model, stage), 6.1, 2.85);
  return save(
    `donate-overlay/chua/cong-trinh-${stage}.webp`,
    stage === STAGES.finished ? glorified(picture) : picture,
  );
}

export const family: Family = Object.fromEntries([
  ...LEVELS.map((_, level) => [`du-an-${level}`, () => drawLevel(level)]),
  ...Object.values(STAGES).map(stage => [`cong-trinh-${stage}`, () => drawStage(stage)]),
]);
