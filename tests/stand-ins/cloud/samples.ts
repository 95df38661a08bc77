// What the stand-in holds when it is started by hand.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { messageOf } from '../../../app/common/message-of.ts';
import { makeClip } from '../../support/clips.ts';
import { PARTNER } from './accounts.ts';
import type { FakeCloud } from './index.ts';
import type { Store } from './store.ts';

const picture = (
  glyph: string,
  hue: number,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
  <radialGradient id="a"><stop stop-color="hsl(${hue} 90% 55%)"/><stop offset="1" stop-color="hsl(${hue} 70% 14%)"/></radialGradient>
  <path fill="url(#a)" d="M0 0h100v100H0z"/><text x="50" y="64" font-size="40" text-anchor="middle">${glyph}</text></svg>`;

/**
 * Makes one short clip in a temporary folder and gives its bytes. The file is read before
 * `finally` removes the folder, so nothing stays on the disk.
 */
function sampleClip(): Buffer {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-sample-'));
  try {
    return readFileSync(makeClip(join(folder, 'clip.webm'), { width: 180, height: 320 }));
  } catch (error) {
    console.log(`Without ffmpeg the store's clips download, but do not play (${messageOf(error)})`);
    return Buffer.from('no clip');
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/**
 * Call it when the service is listening: `publish` builds its addresses from the service's url,
 * which is empty before that.
 */
export function addSampleProducts(store: Store): void {
  const clip = sampleClip();
  const videoXemTruoc = store.publish('preview.webm', clip);
  // Players pass over the name at the end; the library takes each for a clip of its own.
  const named = (name: string) => Buffer.concat([clip, Buffer.from(name)]);
  const clips = (...names: string[]) => Object.fromEntries(names.map(name => [`${name}.webm`, named(name)]));
  // The hue is also the file name of the picture, so each product needs a hue of its own; with a
  // repeated one, the route added first would answer for both.
  const looks = (title: string, glyph: string, hue: number) => ({
    title,
    videoXemTruoc,
    anh: store.publish(`${hue}.svg`, picture(glyph, hue)),
  });

  store.addPack('tet', clips('Pháo hoa', 'Lì xì', 'Hoa mai', 'Múa lân'), {
    ...looks('Combo Tết', '🧧', 0),
    nhan: 'HOT',
  });
  store.addClip('fx:1', 'Mưa hoa hồng.webm', named('1'), looks('Mưa hoa hồng', '🌹', 330));
  store.addClip('fx:2', 'Sư tử.webm', named('2'), { ...looks('Sư tử gầm', '🦁', 40), nhan: 'MỚI' });
  store.addClip('web:ca-voi', 'Cá voi.webm', named('3'), looks('Cá voi xanh', '🐳', 205));
  store.addClip('web:thien-ha', 'Thiên hà.webm', named('4'), looks('Thiên hà', '🪐', 270));
  store.addPack('vao-phong', clips('Siêu xe', 'Rồng vàng'), {
    ...looks('Khách quý vào phòng', '🐉', 140),
    loai: 'video-user',
  });
}

/**
 * The payout stands in the middle so that the book shows both states: 750,000 and 40,000 are paid,
 * then 1,200,000 and 100,000 are left pending, 1,300,000 in all.
 */
export function addSampleCustomers({ partners }: FakeCloud): void {
  partners.addOrder('0912345678', 1_500_000);
  partners.addOrder('0912345678', 200_000, 'nap-kc');
  partners.payOut(PARTNER, 'Kỳ trước');
  partners.addOrder('0987654321', 2_400_000);
  partners.addOrder('0987654321', 500_000, 'nap-kc');
}
