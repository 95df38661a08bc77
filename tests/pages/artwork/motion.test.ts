// Animations in the real player, clips and sounds, against the tables of the pages.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { NAME_KEY } from '../../../app/common/honour/shipped-frames.ts';
import { frameFile, topFolder } from '../../../app/common/room-entry/artwork.ts';
import { FRAME_NAMES } from '../../../app/common/room-entry/frame-names.ts';
import {
  FRAME_REST,
  FRAME_SIZE,
  FRAME_SLOTS,
  TOP_DAI,
  TOP_DAI_RC,
  TOP_GRID,
  TOP_HIEN_DEN,
  TOP_HIEN_TU,
} from '../../../app/common/room-entry/geometry.ts';
import { TOP_RANKS } from '../../../app/common/room-entry/rules.ts';
import type { ResultFrameFile, SparkleFrame } from '../../../app/common/wheel/geometry.ts';
import { CUE_NAMES, cueFile } from '../../../app/public/shared/lib/media/temple-cues.ts';
import { SKINS } from '../../../app/public/vong-quay/renderer/skin-files.ts';
import { listFrames } from '../../../app/server/room-entry/frames.ts';
import { openArtworkBench } from '../../support/artwork-bench.ts';
import { HONOUR_FRAMES } from './named-pictures.ts';

/**
 * One page is opened for all tests here, before they are declared, and closed after the last one.
 * The scripts below run inside it and use its loader, player and pixel checks.
 */
const { page, readJson, close } = await openArtworkBench();
after(close);

/** Of the ids below 17, only these three still have a file. */
const FRAME_IDS = Object.keys(FRAME_NAMES).filter(id => id >= '17' || /^(02|03|15)_/.test(id));

/**
 * The tables are in units of the grid. The clips of the second set have twice as many pixels each
 * way, which is what the density says.
 */
const TOP_SETS = [
  { folder: topFolder('tu-linh'), table: TOP_DAI, density: 1 },
  { folder: topFolder('rong-con'), table: TOP_DAI_RC, density: 2 },
];

test('the catalogue of name frames holds every frame that has a name and is not retired', () => {
  // The order counts too, since both sides are compared as lists.
  assert.deepEqual(listFrames(), FRAME_IDS);
});

/**
 * Builds a script for the page, as the movie and player exist only there. Moments are shares of
 * the length, so it fits animations with any number of frames. A slot rests when it is fully
 * opaque and has the same place at all five moments as in the middle. The loop draws until the
 * plate under the name appears, as pictures may be ready later than the movie; without a plate it
 * ends by the timeout of the test.
 */
const playFrame = (id: string) => `(async () => {
  const movie = await loadMovie('${frameFile(id)}');
  const { width, height } = movie.videoSize;
  const frameAt = share => Math.floor((movie.frames - 1) * share);
  const boxAt = (key, share) => {
    const { alpha, layout, transform } = movie.sprites.find(each => each.imageKey === key).frames[frameAt(share)];
    return alpha === 1 && [transform.tx, transform.ty, layout.width * transform.a, layout.height * transform.d];
  };
  const drawnAt = share => {
    player.stepToFrame(frameAt(share));
    return document.querySelector('#host canvas').getContext('2d');
  };
  player.setVideoItem(movie);
  const middle = boxAt('name_dynamic', 0.5);
  player.clear();
  while (isClear(drawnAt(0.5), ...middle)) await new Promise(requestAnimationFrame);
  const rest = [${FRAME_REST.from}, 0.4, 0.55, 0.65, ${FRAME_REST.to}];
  return {
    size: { width, height },
    restingSlots: ${JSON.stringify(Object.keys(FRAME_SLOTS))}.filter(key =>
      rest.every(share => boxAt(key, share) && String(boxAt(key, share)) === String(boxAt(key, 0.5)))),
    hasPlate: isSolid(drawnAt(0.5), ...middle),
    hasClearEdge: rest.every(share => hasClearEdge(drawnAt(share), width, height)),
    comesAndGoes: [0, 1].every(share => isClear(drawnAt(share), 0, 0, width, height)),
  };
})()`;

// One test for each frame, so that a broken one is named and the others are still looked at.
for (const id of FRAME_IDS) {
  test(`${id} comes, rests with its slots still and a plate under the name, and goes`, {
    timeout: 60_000,
  }, async () => {
    // A slot that moves or is not opaque drops out of the list, so the difference shows which one
    // it was.
    assert.deepEqual(await page.evaluate(playFrame(id)), {
      size: FRAME_SIZE,
      restingSlots: Object.keys(FRAME_SLOTS),
      hasPlate: true,
      hasClearEdge: true,
      comesAndGoes: true,
    });
  });
}

/**
 * Loads the whole clip first, so that seeking needs no further requests, and draws it scaled to
 * the grid; clips of both densities can thus be measured with the numbers of the table. It looks
 * at three moments of rest, where the strip must be filled, and at 0.1 s and 6.95 s of the 7 s,
 * where nothing may be seen.
 */
const playClip = (address: string, strip: number[]) => `(async () => {
  const video = document.createElement('video');
  const event = name => new Promise((resolve, reject) => Object.assign(video, { [name]: resolve, onerror: reject }));
  video.src = URL.createObjectURL(await (await fetch('${address}')).blob());
  await event('onloadeddata');
  const { width, height } = ${JSON.stringify(TOP_GRID)};
  const drawnAt = async seconds => {
    video.currentTime = seconds;
    await event('onseeked');
    const context = new OffscreenCanvas(width, height).getContext('2d');
    context.drawImage(video, 0, 0, width, height);
    return context;
  };
  // A busy machine may have no new picture yet at "seeked", so a wrong one is looked at again.
  const holds = async (seconds, isRight) => {
    for (let looks = 0; looks < 10; looks++) if (isRight(await drawnAt(seconds))) return true;
    return false;
  };
  const holdsAt = async (moments, isRight) => {
    for (const seconds of moments) if (!(await holds(seconds, isRight))) return false;
    return true;
  };
  const still = [${TOP_HIEN_TU}, 3, ${TOP_HIEN_DEN}];
  return {
    width: video.videoWidth,
    seconds: Math.round(video.duration),
    hasStrip: await holdsAt(still, context => isSolid(context, ${strip})),
    hasClearEdge: await holdsAt(still, context => hasClearEdge(context, width, height)),
    comesAndGoes: await holdsAt([0.1, 6.95], context => isClear(context, 0, 0, width, height)),
  };
})()`;

for (const { folder, table, density } of TOP_SETS) {
  test(`the clips of ${folder} are transparent and hold their strip where the table says`, async () => {
    // The ranks share the one page and are played one after another.
    for (const rank of TOP_RANKS) {
      const { x, y, w, h } = table[rank];
      // The rank is on both sides just so that a failure tells which clip it was.
      assert.deepEqual(
        { rank, ...(await page.evaluate<object>(playClip(`${folder}/top-${rank}.webm`, [x, y, w, h]))) },
        {
          rank,
          width: TOP_GRID.width * density,
          seconds: 7,
          hasStrip: true,
          hasClearEdge: true,
          comesAndGoes: true,
        },
      );
    }
  });
}

test('the places shipped with the baby dragons are those of the table', async () => {
  // The file beside the pictures and the table in the code say the same thing twice; a change to
  // one has to be made in the other.
  assert.deepEqual(await readJson(`${topFolder('rong-con')}/vi-tri.json`), TOP_DAI_RC);
});

test('the animation of every honour frame has its canvas, and its name slot on the name box', async () => {
  // Measures the first frame of the name sprite: its shift and size must equal the name box of the
  // catalogue. A frame without such a box fails, as no measured number equals undefined.
  for (const { ma, svga, rong, cao, oTen } of HONOUR_FRAMES) {
    const found = await page.evaluate(`loadMovie('${svga}').then(({ videoSize, sprites }) => {
      const { layout, transform } = sprites.find(sprite => sprite.imageKey === '${NAME_KEY}').frames[0];
      return [videoSize.width, videoSize.height, transform.tx, transform.ty, layout.width, layout.height];
    })`);
    assert.deepEqual(found, [rong, cao, oTen?.x, oTen?.y, oTen?.rong, oTen?.cao], ma);
  }
});

test('the sparkle tracks of the wheel loop in 8 s, those of its result frame in 4 s', async () => {
  // Reduces each track to its length and whether it is ever nearly opaque, so a track of the right
  // length that stays dim is caught as well.
  const shape = (tracks: SparkleFrame[][]) =>
    tracks.map(track => [track.length, track.some(([opacity]) => opacity > 0.9)]);
  for (const skin of SKINS) {
    const folder = `/vong-quay/skin/${skin}`;
    const result: ResultFrameFile = await readJson(`${folder}/kq.json`);
    // Four tracks of 480 steps in 8 s make 60 steps a second; the 240 steps of the result frame in
    // 4 s keep the same pace.
    assert.deepEqual(shape(await readJson(`${folder}/sparkle.json`)), Array(4).fill([480, true]));
    assert.deepEqual(shape(result.sang), Array(4).fill([240, true]));
  }
});

/**
 * Runs inside the page, where only its source text arrives: it must not use anything from this
 * module.
 */
async function measureSound(address: string) {
  const bytes = await (await fetch(address)).arrayBuffer();
  // Decoding converts the sound to the rate of the context, whatever the file has. At 44,100
  // samples a second, 1323 samples are 30 ms and the last 441 are 10 ms. The first channel alone
  // is measured.
  const samples = (await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(bytes)).getChannelData(0);
  const peak = (part: Float32Array) => part.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  return {
    first30Ms: peak(samples.subarray(0, 1323)),
    whole: peak(samples),
    end: peak(samples.subarray(-441)),
  };
}

test('every temple cue strikes at once, does not clip and ends in silence', async () => {
  for (const name of CUE_NAMES) {
    const peaks = await page.evaluate(measureSound, cueFile(name));
    // The peaks go into the message, so a failure shows which of the three limits was missed.
    assert.ok(
      peaks.first30Ms > 0.4 && peaks.whole < 0.9 && peaks.end < 0.005,
      `${name}: ${JSON.stringify(peaks)}`,
    );
  }
});
