// What the streamer of the screenshots has set up: clips, rules, tiles, and where things stand on the picture.
import type { OverlayLayoutPatch } from '../../app/types/layers.ts';
import type { DeckTile, LibraryVideo, OverlayChannel, SoundFile, SoundSlot } from '../../app/types/rows.ts';
import { formOf } from '../../tests/support/requests.ts';
import type { Show } from '../../tests/support/show.ts';
import { toneWav } from '../../tests/support/tone.ts';
import { SERVICES } from '../studio/services.ts';
import { CLIPS, GIFTS } from './cast.ts';

/**
 * The ffmpeg service puts its output file after these arguments. The poster comes in through
 * standard input, and loop=9:1 repeats its single frame nine more times. With auto-alt-ref on,
 * libvpx refuses pictures with transparency. The split is at spaces, so no argument may contain
 * one.
 */
const STILL_CLIP = '-i - -vf loop=9:1 -r 10 -threads 1 -c:v libvpx -b:v 2M -auto-alt-ref 0'.split(' ');

/**
 * Matched to CLIPS by position: the first clip plays on a Galaxy, the fourth on a follow.
 * Reordering either list changes the pairs.
 */
const RULES = [
  { event_type: 'gift', event_value: 'Galaxy' },
  { event_type: 'gift', event_value: 'Corgi' },
  { event_type: 'gift', event_value: 'Swan' },
  { event_type: 'follow' },
];

const SOUNDS = { 'Vỗ tay': 'amber', 'Cười lớn': 'rose', 'Trống dồn': 'sky', 'Ting ting': 'emerald' };

/**
 * Each clip's poster becomes a short video, which is uploaded, named, put on a deck tile and, for
 * the first few, tied to an event. The upload must come first, since the later requests need its
 * video_id.
 */
async function addClips({ ask }: Show, posterOf: (name: string) => Buffer): Promise<void> {
  const channels = await ask<OverlayChannel[]>('GET /api/channels');
  const deck =
    channels.find(({ kind }) => kind === 'deck') ??
    (await ask<OverlayChannel>('POST /api/channels', { name: 'Tapdesk', kind: 'deck' }));
  // Read once, before the loop. Existing tiles are refilled in their order, and a new one is made
  // only when the index runs past them.
  const tiles = await ask<DeckTile[]>('GET /api/deck');
  for (const [index, name] of Object.keys(CLIPS).entries()) {
    // Called directly in this process, without the studio server. It blocks until ffmpeg ends and
    // throws when ffmpeg fails, so no broken clip is uploaded.
    const content = SERVICES.ffmpeg({ args: STILL_CLIP, extension: 'webm' }, posterOf(name));
    const video = new File([new Uint8Array(content)], `${name}.webm`, { type: 'video/webm' });
    const { id: video_id } = await ask<LibraryVideo>('POST /api/videos', formOf({ video }));
    await ask(`PATCH /api/videos/${video_id}`, { displayName: name });
    const tile = tiles[index] ?? (await ask<DeckTile>('POST /api/deck'));
    await ask(`PUT /api/deck/${tile.id}`, {
      video_id,
      channel_id: deck.id,
      label: name,
      thumbnail_crop: 'center',
    });
    // Clips past the end of RULES get undefined here and stay without a trigger.
    const rule = RULES[index];
    if (rule) await ask('POST /api/triggers', { name, hanh_dong: 'video', video_id, ...rule });
  }
}

async function addSounds({ ask }: Show): Promise<void> {
  const { slots } = await ask<{ slots: SoundSlot[] }>('GET /api/sounds');
  for (const [index, [label, color]] of Object.entries(SOUNDS).entries()) {
    // The index gives each sound its own tone: the first gets toneWav(2), the fourth toneWav(5).
    const sound = new File([toneWav(index + 2)], `${label}.wav`, { type: 'audio/wav' });
    const { id: sound_id } = await ask<SoundFile>('POST /api/sounds/tep', formOf({ sound }));
    const tile = slots[index] ?? (await ask<SoundSlot>('POST /api/sounds'));
    await ask(`PUT /api/sounds/${tile.id}`, { sound_id, label, color });
  }
}

/**
 * The cell id derives from the gift alone, so the same gift twice in one list would give two cells
 * with the same id.
 */
const cellOf = ({ id, name, diamonds, image }: typeof GIFTS.rose, nhan: string) => ({
  id: `o${id}`,
  giftId: String(id),
  ten: name,
  nhan,
  anh: image,
  kimCuong: diamonds,
});

/**
 * The key ds1 under khoi places the list whose id is 'ds1' in danhSach, so both must change
 * together. That list has cot 1 and hang 3, which matches its three cells in o.
 */
const LAYOUT: OverlayLayoutPatch = {
  khoi: {
    vinhdanh: { x: 0, y: 0.005 },
    hu: { x: 0.02, y: 0.005, co: 1.1 },
    likeboard: { co: 1.3 },
    vongquay: { x: 0.22, y: 0.06, co: 1.2 },
    ds1: { ngang: 'trai', x: 0.02, y: 0.28, co: 0.9 },
  },
  hu: { coQua: 1.5, troChoi: { bat: false } },
  danhSach: [
    {
      id: 'ds1',
      cot: 1,
      hang: 3,
      o: [cellOf(GIFTS.rose, 'Hát'), cellOf(GIFTS.doughnut, 'Nhảy'), cellOf(GIFTS.crown, 'Múa')],
    },
  ],
};

/**
 * The requests run strictly one after another. If one rejects, the later ones are not sent, and
 * what was set up before it remains.
 */
export async function setUp(show: Show, obsUrl: string, posterOf: (name: string) => Buffer): Promise<void> {
  await addClips(show, posterOf);
  await addSounds(show);
  await show.ask('POST /api/lop-phu/config', LAYOUT);
  await show.ask('POST /api/likeboard/config', { theme: 'rongvang' });
  await show.ask('PUT /api/obs', { url: obsUrl, bat: true });
  await show.ask('POST /api/vao-phong/config', { khungCo: 0.85, khungX: 54, khungCach: 31 });
  await show.ask('POST /api/vong-quay/config', { kieu: 'thien-than', giayKetQua: 30 });
  await show.ask('POST /api/donate/controls', { card: { y: 80 }, ticker: { width: 94, y: 2 } });
  await show.ask('POST /api/chua/controls', {
    loiHua: ['', '', '', '', '', '', 'hát ba bài liền'],
    khung: {
      tienDo: { x: 50, y: 2, scale: 1.4 },
      top50: { y: 20, rong: 90 },
      congTrinh: { x: 22, y: 54, scale: 1.15 },
      bang: { x: 77, y: 52, scale: 0.95, noiDung: 'cong-duc' },
      ho: { y: 87 },
    },
  });
  await show.ask('POST /api/donate/config', { displayName: 'Cáo Cam' });
}
