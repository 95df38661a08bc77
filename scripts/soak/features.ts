// Whether boards, jar, honour cards, temple and donations agree with what was sent. The coin ledger has been held
// against that already, and says which of the gifts that met a fault have come in.

import { MOST_BEADS } from '../../app/common/jar/defaults.ts';
import type { DonateState } from '../../app/types/donations.ts';
import type { HonourState } from '../../app/types/honour.ts';
import type { JarCounts } from '../../app/types/jar.ts';
import type { OverlayLayersState } from '../../app/types/layers.ts';
import type { LikeBoardState } from '../../app/types/likeboard.ts';
import type { TempleAdminState } from '../../app/types/temple.ts';
import { until } from '../../tests/support/until.ts';
import { type Audience, FAN } from './audience.ts';
import type { Check, Counted } from './gift-book.ts';
import type { Stage } from './stage.ts';

/** The list of donors is fetched once a minute. */
const DONORS_LIMIT_MS = 70_000;

const sum = <Item>(items: Item[], amount: (item: Item) => number): number =>
  items.reduce((all, item) => all + amount(item), 0);

/**
 * Undoes the division in the gift book's balance: 30 coins in the ledger at a price of 10 are 3
 * credited units, and 3 × 10 gives the 30 back. Each gift needs a userId of its own, since two
 * with the same one would each carry the giver's whole sum and double the totals.
 */
const coinsOf = ({ credited, price }: Counted): number => credited * price;
const unitsOf = ({ credited }: Counted): number => credited;

/**
 * Bounds are inclusive: 12 found with 10 to 15 due is good. A least of 0 fails whatever was found,
 * so a run in which nothing was surely due can't pass unnoticed.
 */
const within = (what: string, found: number, least: number, most: number): Check => [
  what,
  `${found} (due ${least === most ? most : `${least} to ${most}`})`,
  least > 0 && least <= found && found <= most,
];

/** Only what a kill met before it was written may be missing. */
function total(what: string, found: number, gifts: Counted[], amount = coinsOf, room = Infinity): Check {
  // These make the lower bound and all gifts the upper: with 100 coins written and 20 in doubt,
  // 100 to 120 is right. The room caps both bounds, so a full jar is due exactly what it can hold.
  const written = gifts.filter(gift => !gift.mayBeUnwritten);
  return within(what, found, Math.min(room, sum(written, amount)), Math.min(room, sum(gifts, amount)));
}

function byGiver(what: string, coins: Map<string, number>, gifts: Counted[]): Check[] {
  const found = (gift: Counted) => coins.get(gift.userId) ?? 0;
  // Doubt excuses a gift that is missing whole, not in part: 0 of 100 coins may pass, 40 of 100 is
  // wrong in any case.
  const wrong = gifts.filter(
    gift => found(gift) !== coinsOf(gift) && !(gift.mayBeUnwritten && found(gift) === 0),
  );
  const lines = wrong.map(gift => `; ${gift.name} has ${found(gift)} of ${coinsOf(gift)}`);
  return [
    total(`${what}: coins`, sum([...coins.values()], Number), gifts),
    [
      `${what}: givers with a wrong sum`,
      `${wrong.length} of ${gifts.length}${lines.join('')}`,
      wrong.length === 0,
    ],
  ];
}

/**
 * Likes that weren't surely received only widen the range: 30 sure and 10 unsure make 30 to 40
 * due. A fan who isn't on the board counts as 0, which fails.
 */
async function boards({ call }: Stage, { likes }: Audience, gifts: Counted[]): Promise<Check[]> {
  const { tong } = await call<OverlayLayersState>('GET /api/lop-phu');
  const { soVien } = await call<JarCounts>('GET /api/lop-phu/hu');
  const { top } = await call<LikeBoardState>('GET /api/likeboard');
  return [
    total(
      'gift list: coins',
      sum(Object.values(tong), cell => cell.giaTri),
      gifts,
    ),
    total('jar: beads', soVien, gifts, unitsOf, MOST_BEADS),
    within(
      'like board: the fan’s likes',
      top.find(({ id }) => id === FAN.id)?.likes ?? 0,
      sum(likes, ({ count, isSure }) => (isSure ? count : 0)),
      sum(likes, ({ count }) => count),
    ),
  ];
}

/** A card is given to each giver in turn. */
async function honour({ call }: Stage, gifts: Counted[]): Promise<Check[]> {
  const coins = new Map<string, number>();
  // Each request sets the same card anew and its answer holds that giver's coins, so they go one
  // after another. A card without a person counts as 0 and shows up as a wrong sum.
  for (const { userId } of gifts) {
    const the = { id: 'top1', cheDo: 'tay', tiktokId: userId };
    const state = await call<HonourState>('POST /api/vinh-danh/config', { the });
    coins.set(userId, state.the[0]?.nguoi?.xu ?? 0);
  }
  return byGiver('honour cards', coins, gifts);
}

async function temple({ call, cloud }: Stage, gifts: Counted[]): Promise<Check[]> {
  const coins = new Map<string, number>();
  // One giver may have several rows, which are added up. The id is made a string because a Map
  // tells 7 from "7" and the gifts are looked up by string.
  for (const { tiktokId, xu } of cloud.temples.of().rows.values())
    coins.set(String(tiktokId), xu + (coins.get(String(tiktokId)) ?? 0));
  const { congTrinh } = await call<TempleAdminState>('GET /api/chua');
  return [
    ...byGiver('merit in the cloud', coins, gifts),
    total('temple’s construction: coins', congTrinh.xu, gifts),
  ];
}

/** The end of a server may cut one donation short, even before its first frame, and that one is never played again. */
async function donations({ call, cloud, donationCards }: Stage, { ends }: Audience): Promise<Check[]> {
  const { entries } = cloud.donations.of().book;
  const paid = sum(entries, ({ event }) => event.amount);
  const listed = async () => sum((await call<DonateState>('GET /api/donate')).top, ({ amount }) => amount);
  // The list lags behind the cloud, so it gets time to catch up. Running out of time isn't an
  // error here: the last check reads the list again and reports the difference.
  await until(async () => (await listed()) === paid, DONORS_LIMIT_MS).catch(() => {}); // the table tells
  const count = (wanted: string) => entries.filter(({ status }) => status === wanted).length;
  const [completed, expired] = [count('completed'), count('expired')];
  // An expired donation may have been seen once or not at all, any other exactly once. Cards are
  // matched by their whole quoted text, so each donation needs a message of its own.
  const wrong = entries.filter(({ event, status }) => {
    const times = donationCards.filter(text => text === `“${event.message}”`).length;
    return status === 'expired' ? times > 1 : times !== 1;
  });
  return [
    [
      'donations paid, completed, cut short',
      `${entries.length}, ${completed}, ${expired}`,
      completed + expired === entries.length && expired <= ends,
    ],
    ['donations shown twice, or completed unseen', String(wrong.length), wrong.length === 0],
    within('list of donors: đồng', await listed(), paid, paid),
  ];
}

/**
 * Must run while the server and the cloud still stand, since the checks ask both. They run in
 * turn, and the one for honour cards changes the server's settings as it goes.
 */
export async function featureChecks(stage: Stage, audience: Audience, gifts: Counted[]): Promise<Check[]> {
  return [
    ...(await boards(stage, audience, gifts)),
    ...(await honour(stage, gifts)),
    ...(await temple(stage, gifts)),
    ...(await donations(stage, audience)),
  ];
}
