// The still pictures against the code that names them: a page shows nothing where one is missing.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { globSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { after, test } from 'node:test';
import { type Box, box } from '../../../app/common/box.ts';
import { TEMPLATES } from '../../../app/common/donations/themes.ts';
import { FRAME_SIDE, SHIPPED_FRAMES } from '../../../app/common/honour/shipped-frames.ts';
import { skinUrl } from '../../../app/common/jar/artwork.ts';
import { JAR_SIDE, PLAQUES, TOP_FRAME, TOP_FRAME_BOXES } from '../../../app/common/jar/geometry.ts';
import { PODIUM_SLOTS } from '../../../app/common/likeboard/geometry.ts';
import { RESULT_SPACE, RESULT_TEXT_BOXES, SKIN_GEOMETRY } from '../../../app/common/wheel/geometry.ts';
import { rankLayer } from '../../../app/public/vao-phong/banner/pictures.ts';
import { SKINS } from '../../../app/public/vong-quay/renderer/skin-files.ts';
import { APP_DIR } from '../../../app/server/core/paths.ts';
import { KHUNG_CO_SAN } from '../../../app/server/honour/catalogue.ts';
import { openArtworkBench } from '../../support/artwork-bench.ts';
import { dragonLayer, HONOUR_FRAMES, JAR_SKINS, NAMED_PICTURES, skinPicture } from './named-pictures.ts';

/**
 * The tests below share this one bench, so it is closed only after the last of them has finished.
 */
const { measure, cover, close } = await openArtworkBench();
after(close);

const PUBLIC = join(APP_DIR, 'public');

/** Photographs, tiles and portraits fill their box, and the ropes of the jar's game run out of theirs. */
const REACHES_ITS_EDGE = /\.jpg$|\/(hoa-van|poster-|avt-|tram-|gap-|marks\/|logo|loading-)/;
/** A point may end on the edge; anything wider was cut by it. */
const WIDEST_TIP = 2;

test('every picture that the code names is served, shows something, fits its box and is not cut', async () => {
  for (const [address, boxes] of NAMED_PICTURES) {
    const { width, height, lowestRow, paintedOnEdge } = await measure(address);
    assert.ok(lowestRow > 0, `${address} is empty`);
    assert.ok(paintedOnEdge <= WIDEST_TIP || REACHES_ITS_EDGE.test(address), `${address} is cut by its edge`);
    for (const size of boxes) {
      // Only the proportions count, not the pixel size. For a box of 300 by 150, a picture of 600
      // by 300 gives 2 / 2 = 1 and passes, while 612 by 300 gives 2.04 / 2 = 1.02 and fails.
      const stretch = width / height / (size.width / size.height);
      assert.ok(Math.abs(stretch - 1) < 0.01, `${address} is ${width} by ${height}`);
    }
  }
});

test('no shipped picture escapes that walk', () => {
  // A theme's files lie under its folder, but a name may carry the theme's id instead, so each
  // file is looked up both ways. The slashes keep a folder from matching inside a longer name.
  const byThemeId = (address: string) =>
    TEMPLATES.reduce((path, { id, folder }) => path.replace(`/${folder}/`, `/${id}/`), address);
  // The loose layers of the honour frames are for people who make frames of their own.
  const exclude = ['vinh-danh/khung/*/lop/*', 'shared/icons.svg'];
  // Glob results are relative to PUBLIC and have backslashes on Windows; both are turned into the
  // form of an address, so that a\b.png becomes /a/b.png.
  const unnamed = globSync('**/*.{png,webp,jpg,svg}', { cwd: PUBLIC, exclude })
    .map(file => `/${file.replaceAll('\\', '/')}`)
    .filter(address => !NAMED_PICTURES.has(address) && !NAMED_PICTURES.has(byThemeId(address)));
  // Comparing with an empty list, not its length, makes a failure print the stray addresses.
  assert.deepEqual(unnamed, []);
});

test('all artwork together stays under 60 MB', () => {
  const files = globSync('**/*.{png,webp,jpg,svg,svga,webm,mp3,json}', { cwd: PUBLIC });
  // The limit is in decimal megabytes, 60,000,000 bytes, and the loose layers skipped by the walk
  // above do count here.
  const bytes = files.reduce((sum, file) => sum + statSync(join(PUBLIC, file)).size, 0);
  assert.ok(bytes < 60e6, `${bytes} bytes`);
});

/**
 * Turns a centre into the top left corner that box takes: around(100, 100, 40, 20) starts at 80,
 * 90.
 */
const around = (x: number, y: number, width: number, height: number): Box =>
  box(x - width / 2, y - height / 2, width, height);

/** Paws and jewels may reach a little over the rim of a photo. */
const faceIn = (x: number, y: number, radius: number): Box => around(x, y, radius * 1.3, radius * 1.3);

/**
 * The address is the assertion's message, so a failure names the picture.
 */
const expectCover = async (wanted: string, address: string, place: Box, area: Box) =>
  assert.equal(await cover(address, place, area), wanted, address);

// The square from faceIn has its corners at 0.65 × √2, about 0.92 of the radius, so it stays
// inside the round photo: a radius of 100 gives a square of 130.
test('podium rings and rank frames keep the faces clear', async () => {
  for (const [rank, { frame, avatar }] of Object.entries(PODIUM_SLOTS))
    await expectCover(
      'clear',
      dragonLayer(`podium-${rank}`),
      frame,
      faceIn(avatar.x, avatar.y, avatar.radius),
    );
  const { cx, cy, radius } = TOP_FRAME.avatar;
  for (const { hang } of KHUNG_CO_SAN)
    await expectCover('clear', rankLayer(hang, 'ring'), TOP_FRAME_BOXES.ring, faceIn(cx, cy, radius));
});

test('a jar shows its gifts through the glass and has a plaque under its title', async () => {
  const place = box(0, 0, JAR_SIDE, JAR_SIDE);
  for (const skin of JAR_SKINS) {
    const { x, y, w, h } = PLAQUES[skin];
    // PLAQUES holds the centre and size of each plaque as fractions of the jar's side. With a side
    // of 500, a width of 0.4 is 200, and the factor 0.9 leaves 180, so the plaque's own rim is not
    // tested.
    const title = around(x * JAR_SIDE, y * JAR_SIDE, w * JAR_SIDE * 0.9, h * JAR_SIDE * 0.9);
    await expectCover('solid', skinUrl(skin), place, title);
    // The patch of glass runs from 190 to 290 down the jar, 25 to either side of its middle line.
    await expectCover('clear', skinUrl(skin), place, around(JAR_SIDE / 2, 240, 50, 100));
  }
});

test('a wheel is open over its face, and its result frame has a plate under the text', async () => {
  const { frame, centre, faceRadius } = SKIN_GEOMETRY;
  for (const skin of SKINS) {
    await expectCover(
      'clear',
      skinPicture(skin, 'ornament_frame'),
      frame,
      faceIn(centre.x, centre.y, faceRadius),
    );
    // The text boxes are measured from the corner of RESULT_SPACE, so the frame is laid at 0, 0 in
    // that size.
    await expectCover(
      'solid',
      skinPicture(skin, 'kq_frame'),
      { x: 0, y: 0, ...RESULT_SPACE },
      RESULT_TEXT_BOXES[skin],
    );
  }
});

for (const [code, { title, hole, nameBox, lowestRow }] of Object.entries(SHIPPED_FRAMES)) {
  test(`${code} keeps its hole clear, has a plate under the name and ends at its lowest row`, async () => {
    // A shipped frame without an entry under its code fails here, as there is nothing to take
    // apart.
    const { loai, ten, lo, day, oTen, anh } = HONOUR_FRAMES.find(({ ma }) => ma === code)!;
    // An entry without oTen leaves fileBox empty, which then fails against nameBox instead of
    // throwing.
    const fileBox = oTen && box(oTen.x, oTen.y, oTen.rong, oTen.cao);
    assert.deepEqual([loai, ten, lo, day, fileBox], ['v3', title, hole, lowestRow, nameBox]);

    const place = box(0, 0, FRAME_SIDE, FRAME_SIDE);
    await expectCover('clear', anh, place, faceIn(hole.cx, hole.cy, hole.r));
    await expectCover('solid', anh, place, nameBox);
    const drawn = await measure(anh);
    assert.equal(drawn.width, FRAME_SIDE);
    // The drawing may end up to nine rows above the stated one but never below it: for 500, rows
    // 491 to 500 pass.
    assert.ok(drawn.lowestRow <= lowestRow && drawn.lowestRow > lowestRow - 10, `ends at ${drawn.lowestRow}`);
  });
}
