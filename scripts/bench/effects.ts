// For each OBS page: what sets off one effect after another, and how to tell that one is on air.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { KNOWN_GIFTS } from '../../app/common/jar/game-gifts.ts';
import type { DonationType } from '../../app/types/donations.ts';
import type { LibraryVideo } from '../../app/types/rows.ts';
import { GAME_CONTENT } from '../../tests/stand-ins/cloud/donations.ts';
import { barrage, follow, GIFTS, gift, like, member } from '../../tests/stand-ins/webcast-frames.ts';
import { makeClip } from '../../tests/support/clips.ts';
import type { ObsPageName } from '../../tests/support/every-feature.ts';
import { formOf } from '../../tests/support/requests.ts';
import { viewer } from './busy-room.ts';
import type { Studio } from './studio.ts';

export interface Effects {
  /** Matches while an effect is on air. */
  onAir: string;
  /** How many times faster than life the page can be run. */
  speed: number;
  /** So many may be set off together, since they wait their turn. */
  queued?: number;
  prepare?(studio: Studio): Promise<unknown>;
  /** Every effect is for a viewer whom the page has never seen. */
  fire(studio: Studio, number: number): Promise<unknown>;
  /** For an effect that only the server takes off the air. */
  end?(studio: Studio): Promise<unknown>;
  /** Takes away what a page keeps by design. */
  clear?(studio: Studio): Promise<unknown>;
}

const { gg, swan } = KNOWN_GIFTS;
export const SMALL_GIFT = { id: Number(gg.giftId), name: gg.ten, diamonds: gg.kimCuong, image: gg.anh ?? '' };
const LARGE_GIFT = { ...GIFTS.galaxy, image: swan.anh ?? '' };

const WHEEL_RESULT = '#vq-kq:not([hidden])';
const DONATION_TYPES = Object.keys(GAME_CONTENT) as DonationType[];
const TEMPLE_SCENES = ['cong-trinh', 'xin-xam', 'nang-cap', 'danh-hieu', 'loi-hua', 'xong-hua'];

const inTurn = <Item>(items: Item[], number: number): Item => items[number % items.length]!;

/** Larger than any before, so that its giver takes the lead. */
const leadingGift = (number: number) => gift(viewer(number), LARGE_GIFT, { count: 1 + number });

async function addClipRule({ server, call }: Studio): Promise<void> {
  const path = makeClip(join(server.root, 'clip.webm'), { seconds: 0.3, width: 180, height: 320 });
  const video = new File([readFileSync(path)], 'clip.webm', { type: 'video/webm' });
  const { id } = await call<LibraryVideo>('POST /api/videos', formOf({ video }));
  const rule = { event_type: 'gift', event_value: 'Galaxy', hanh_dong: 'video', video_id: id, channel_id: 1 };
  await call('POST /api/triggers', rule);
}

export const EFFECTS: Record<ObsPageName, Effects> = {
  effects: {
    onAir: '#player.visible',
    speed: 20,
    queued: 10,
    prepare: addClipRule,
    fire: ({ send }, number) => send(leadingGift(number)),
  },
  screen: {
    onAir: WHEEL_RESULT,
    speed: 1000,
    queued: 25,
    async fire({ send, call }, number) {
      if (number % 50 === 0) await call('POST /api/lop-phu/do-hu');
      const from = viewer(number);
      await send(like(from, 100 + number, 0), gift(from, SMALL_GIFT), leadingGift(number));
    },
    clear: ({ call }) => call('POST /api/lop-phu/do-hu'),
  },
  entry: {
    onAir: '#vp-khung.hien, #tc-san-khau:not([hidden])',
    speed: 150,
    fire: ({ send }, number) =>
      send(
        number % 10 === 2
          ? barrage(viewer(number), { msgType: 10, fanClubLevel: 1 + (number % 70) })
          : member({ ...viewer(number), gifterLevel: 1 }), // one rule, whose frame the first entry has loaded
      ),
  },
  honour: {
    onAir: '.doi-nguoi',
    speed: 200,
    prepare: ({ send }) => send(leadingGift(0)), // the first card comes without a cue
    async fire({ send, call }, number) {
      await send(leadingGift(number));
      await call('POST /api/vinh-danh/config', {}); // by itself the server tells once a second
    },
  },
  wheel: {
    onAir: WHEEL_RESULT,
    speed: 1000,
    queued: 25,
    fire: ({ send }, number) => send(leadingGift(number)),
  },
  donations: {
    onAir: '#effect-shell:not([hidden])',
    speed: 300,
    fire({ cloud, call }, number) {
      const fields = { donorName: `Donor ${number}`, amount: 10_000 + 1000 * number, tts: true };
      cloud.donations.pay(inTurn(DONATION_TYPES, number), fields);
      return call('POST /api/donate/sync', {});
    },
    end: ({ call }) => call('POST /api/donate/skip', {}),
  },
  temple: {
    onAir: '#san-khau .scene:not(.closing)',
    speed: 500,
    queued: 5,
    async fire({ send, call }, number) {
      const from = viewer(number);
      await send(like(from, 100 + number, 0), follow(from), gift(from, GIFTS.heartMe));
      if (number % 7 === 0) await send(leadingGift(number));
      else await call('POST /api/chua/thu', { loai: inTurn(TEMPLE_SCENES, number) });
    },
  },
};
