// The small pictures of the room entry effects: hearts, plate icons and portraits.
import {
  ANH_CHU_MAC_DINH,
  HEART_ME,
  SAMPLE_AVATAR,
  SAMPLE_SENDER as SENDER_FILE,
  tierBadge,
} from '../../../app/common/room-entry/artwork.ts';
import { drawPortrait, HOST_SVG, SAMPLE_SENDER, SAMPLE_VIEWER, type Sitter } from '../../cast/portraits.ts';
import { type Family, fitted, loadPicture, paint, save, saveFile, show } from '../../kit/index.ts';
import { figure } from '../../mascot/index.ts';
import { guardianIcon, levelHeart, smallHeart, superFanIcon, TIER_HEARTS } from './hearts.ts';

const portrait = (sitter: Sitter) =>
  paint(320, 320, pen => drawPortrait(pen, { x: 0, y: 0, width: 320, height: 320 }, sitter));

export const family: Family = {
  async tiers() {
    // Object.entries gives the keys as strings, which is why the margin test compares with '1' and
    // the file name needs Number.
    for (const [tier, draw] of Object.entries(TIER_HEARTS)) {
      // The plain first heart would look the largest if it filled its square.
      const margin = tier === '1' ? 64 : 4;
      // The drawing is fitted into the square after it is painted, so the margin alone decides its
      // final size: 64 leaves 384 px for the first tier, and 4 leaves 504 px for the others.
      await save(tierBadge(Number(tier)), fitted(figure(512, draw), 512, 512, margin));
    }
  },
  async hearts() {
    // The file name adds a zero to the number of tens, so 3 is saved as cap-30 with three stars.
    for (const tens of [1, 2, 3, 4, 5])
      await save(
        `vao-phong/tim-doi/cap-${tens}0.png`,
        figure(192, pen => levelHeart(pen, tens)),
      );
    await save(HEART_ME, figure(192, smallHeart));
  },
  async icons() {
    await save('vao-phong/danh-hieu/icon-ho-ve.png', figure(160, guardianIcon));
    await save('vao-phong/danh-hieu/icon-super-fan.png', figure(160, superFanIcon));
  },
  async portraits() {
    await save(SAMPLE_AVATAR, portrait(SAMPLE_VIEWER));
    await save(SENDER_FILE, portrait(SAMPLE_SENDER));
    await saveFile(ANH_CHU_MAC_DINH, HOST_SVG);
    // The host's portrait is saved as SVG text, but show takes a picture, so the text is loaded
    // back through a data address. It is encoded because a bare # in a colour would end the data
    // early.
    show(ANH_CHU_MAC_DINH, await loadPicture(`data:image/svg+xml,${encodeURIComponent(HOST_SVG)}`));
  },
};
