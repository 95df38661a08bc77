/*
 * Builds the addresses of the banner's pictures from two layer folders and gathers the shared ones
 * in one table; the crown and laurels there come from set 1.
 */
import { HEART_ME } from '../../../common/room-entry/artwork.ts';

const boardLayer = (name: string): string => `/likeboard/dragon-leaderboard/layers/${name}.png`;

export const rankLayer = (set: number, name: string): string =>
  `/likeboard/top-frames/layers/top-${set}/${name}.png`;

export const ANH_DUNG_CHUNG = {
  heart3d: boardLayer('heart'),
  heartMe: HEART_ME,
  star: boardLayer('star'),
  gem: boardLayer('gem'),
  glint: boardLayer('glint'),
  crown: rankLayer(1, 'crown'),
  laurelL: rankLayer(1, 'laurel-left'),
  laurelR: rankLayer(1, 'laurel-right'),
};
