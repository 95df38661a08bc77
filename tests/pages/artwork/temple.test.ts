// The pictures and sounds of the donation themes and the temple: a page shows nothing where one is missing.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { CONG_DUC_MAC_DINH } from '../../../app/common/donations/merit.ts';
import { TEMPLATES } from '../../../app/common/donations/themes.ts';
import { AM_CHUA } from '../../../app/public/donate-overlay/voice/temple-timing.ts';
import { openObsBench } from '../../support/page-bench.ts';

const bench = await openObsBench('donate-overlay', 'donate-admin');
after(() => bench.close());
const page = await bench.open('<body></body>');

const TEMPLE = '/donate-overlay/chua';
const POSES = ['vay-tay', 'linh-vat', 'cau-hoi', 'micro'];
/**
 * A theme without a folder gives an empty list here and drops out.
 */
const THEME_FOLDERS = TEMPLATES.flatMap(({ folder }) => folder ?? []);

/**
 * Much of this list follows the default merit settings: one more title or tier there calls for one
 * more picture here. Titles count from 1, tiers from 0, and the empty endings stand for the plain
 * goc-vang and mo.
 */
const IN_TEMPLE = [
  ...CONG_DUC_MAC_DINH.danhHieu.map((_, index) => `top-${index + 1}`),
  ...CONG_DUC_MAC_DINH.muc.map((_, tier) => `moc-${tier}`),
  ...[0, 1, 2, 3, 4, 5, 6].flatMap(step => [`du-an-${step}`, `cong-trinh-${step}`]),
  ...['', '-tr', '-bl', '-br'].map(corner => `goc-vang${corner}`),
  ...['', '-than', '-vang', '-bac', '-dong'].map(kind => `mo${kind}`),
  ...['phat', 'meo-nghiep', 'may-set', 'thien-thach'],
];

const SQUARE_CUTOUTS = [
  ...THEME_FOLDERS.flatMap(folder => {
    // One theme has ornaments under names of its own; the others share goc and hat.
    const ornaments = folder === 'dang-yeu' ? ['may-goc', 'sao-tim'] : ['goc', 'hat'];
    return [...POSES, ...ornaments].map(name => `/donate-overlay/${folder}/${name}.webp`);
  }),
  ...IN_TEMPLE.map(name => `${TEMPLE}/${name}.webp`),
  '/donate-overlay/ca.svg',
  `${TEMPLE}/sen.svg`,
  `${TEMPLE}/kc.svg`,
];

/**
 * The aspects are compared exactly, so 450 by 117 would pass for 900 / 234, but a single pixel
 * more would not.
 */
const PICTURES = [
  ...SQUARE_CUTOUTS.map(address => ({ address, aspect: 1, isCutout: true })),
  { address: `${TEMPLE}/mai-chua.webp`, aspect: 900 / 234, isCutout: true },
  { address: `${TEMPLE}/may-vang.webp`, aspect: 620 / 190, isCutout: true },
  { address: `${TEMPLE}/mo-dui.webp`, aspect: 320 / 90, isCutout: true },
  { address: '/donate-admin/poster-chua.webp', aspect: 3 / 2, isCutout: false },
  ...THEME_FOLDERS.map(folder => ({
    address: `/donate-overlay/${folder}/hoa-van.webp`,
    aspect: 1,
    isCutout: false,
  })),
];

/**
 * This function is sent to the page as text, so it can use only its argument, its own helpers and
 * what the browser offers. The same holds for measureSound.
 */
async function measurePicture(src: string) {
  const image = Object.assign(new Image(), { src });
  await image.decode().catch(() => Promise.reject(new Error(`${src} is no picture`)));
  const { width, height } = image;
  const context = new OffscreenCanvas(width, height).getContext('2d')!;
  context.drawImage(image, 0, 0);
  const isPainted = (x: number, y: number, across: number, down: number) =>
    context.getImageData(x, y, across, down).data.some((value, index) => index % 4 === 3 && value > 127);
  const touchesEdge = [0, 1].some(
    far => isPainted(far * (width - 1), 0, 1, height) || isPainted(0, far * (height - 1), width, 1),
  );
  // A cutout needs paint somewhere and none on its four edges, so an empty picture does not count
  // as one.
  return { aspect: width / height, isCutout: isPainted(0, 0, width, height) && !touchesEdge };
}

async function measureSound(address: string) {
  const bytes = await (await fetch(address)).arrayBuffer();
  // Decoding converts the sound to the context's 44,100 samples a second, which the counts below
  // rest on: 1323 samples are 30 ms and 441 are 10 ms. Only the first channel is measured.
  const samples = (await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(bytes)).getChannelData(0);
  const peak = (part: Float32Array) => part.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  return {
    first30Ms: peak(samples.subarray(0, 1323)),
    whole: peak(samples),
    end: peak(samples.subarray(-441)),
  };
}

test('every picture is there in its proportions, and no cutout is cut by its edge', async () => {
  for (const { address, ...expected } of PICTURES) {
    assert.deepEqual(
      { address, ...(await page.evaluate(measurePicture, address)) },
      { address, ...expected },
    );
  }
});

test('every temple cue strikes at once, does not clip and ends in silence', async () => {
  // A sound may be used in several cues; the set measures it once.
  for (const name of new Set(AM_CHUA.flat().map(([name]) => name))) {
    const peaks = await page.evaluate(measureSound, `${TEMPLE}/am/${name}.mp3`);
    assert.ok(
      peaks.first30Ms > 0.4 && peaks.whole < 0.9 && peaks.end < 0.005,
      `${name}: ${JSON.stringify(peaks)}`,
    );
  }
});
