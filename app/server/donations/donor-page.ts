// What lives at the cloud and only passes through: the donor page, the webhook key and the Top donors.
import { isDeepStrictEqual } from 'node:util';
import { CONG_DUC_MAC_DINH, defaultTempleName, templeName } from '../../common/donations/merit.ts';
import { pageConfigOf } from '../../common/donations/page-config.ts';
import { boGiaoDien } from '../../common/donations/themes.ts';
import { asFields, asText, type Fields, isFields } from '../../common/fields.ts';
import type { BankAccount, DonateConfigAnswer } from '../../types/donations.ts';
import { accountChanged, refuseOtherAccount } from '../cloud/form-account.ts';
import { UNREADABLE_REPLY } from '../cloud/service-link.ts';
import { UserError } from '../core/http.ts';
import { readTop } from './record.ts';
import type { Relay } from './relay-parts.ts';

const TOP_EVERY_MS = 60_000;
const NO_BANK: BankAccount = { bankCode: '', accountNumber: '', accountName: '' };

/** A maintenance page comes with status 200, and reads as an empty answer. */
const unreadable = () => new UserError(502, UNREADABLE_REPLY);

interface Reply {
  answer: Fields;
  /** Something was changed while the question was on its way: the answer may tell how things were before. */
  isOvertaken: boolean;
}

async function ask(relay: Relay, path: string, body?: unknown): Promise<Reply> {
  const { account, cloud } = relay;
  account.syncIdentity();
  if (account.identity === null) throw new UserError(400, 'Đăng nhập tài khoản VZL để thiết lập Donate.');
  const isOwner = account.noteOwner();
  const { memory } = relay;
  const { pageChanges } = memory;
  const answer = await (body === undefined
    ? cloud.donate(path)
    : cloud.donate(path, { method: 'POST', body }));
  if (!isOwner()) throw accountChanged();
  const isOvertaken = pageChanges !== memory.pageChanges;
  if (body !== undefined) memory.pageChanges++;
  return { answer: asFields(answer), isOvertaken };
}

function nhoBo(relay: Relay): void {
  const { record, profile } = relay.memory;
  const { theme, avatar } = asFields(profile?.appearance);
  const page = { bo: boGiaoDien(theme), avatar: asText(avatar), slug: asText(profile?.slug) };
  if (isDeepStrictEqual(page, { bo: record.bo, avatar: record.avatar, slug: record.slug })) return;
  Object.assign(record, page);
  relay.persist();
}

/** Reads the donor page, or with a body saves it. */
export async function exchangeConfig(relay: Relay, body?: unknown): Promise<DonateConfigAnswer> {
  const { answer, isOvertaken } = await ask(relay, '/config', body);
  if (isOvertaken) return exchangeConfig(relay);
  const { profile, config, setup } = answer;
  if (![profile, config, setup].some(isFields)) throw unreadable();
  const { memory } = relay;
  memory.profile = pageConfigOf(answer);
  memory.setup = isFields(setup) ? setup : null;
  memory.error = '';
  memory.lastSyncAt = relay.now();
  nhoBo(relay);
  relay.announcePage();
  return { ...answer, account: relay.account.identity };
}

/**
 * Once for each account: gifts, overlays and temple go by the page's theme and picture, whether or not anybody opens
 * a setup page. After a failure the next cycle asks again.
 */
export async function readPageOnce(relay: Relay): Promise<void> {
  const { memory } = relay;
  if (memory.isPageAsked) return;
  memory.isPageAsked = true;
  await exchangeConfig(relay).catch(() => {
    memory.isPageAsked = false;
  });
}

/** Saves go out one after another: of two at a time, the cloud may keep the older one. */
function saveInTurn(
  relay: Relay,
  filledFor: string | undefined,
  save: () => Promise<DonateConfigAnswer>,
): Promise<DonateConfigAnswer> {
  const { memory, account } = relay;
  account.syncIdentity();
  const isOwner = account.noteOwner();
  const turn = async () => {
    refuseOtherAccount(relay.cloud, filledFor);
    if (!isOwner()) throw accountChanged();
    return save();
  };
  const saved = memory.lastSave.then(turn, turn);
  memory.lastSave = saved;
  return saved;
}

/**
 * The cloud keeps groups such as the bank account whole, while a page sends only what was changed in them: that goes
 * out on top of what the cloud has.
 */
export const saveConfig = (relay: Relay, body: unknown, filledFor?: string): Promise<DonateConfigAnswer> =>
  saveInTurn(relay, filledFor, async () => {
    const changes = asFields(body);
    const groups = Object.entries(changes).filter(([, value]) => isFields(value));
    const page = asFields(groups.length > 0 && pageConfigOf(await exchangeConfig(relay)));
    const stored: Fields = { ...page, bank: { ...NO_BANK, ...asFields(page['bank']) } };
    const whole = groups.map(([name, part]) => [name, { ...asFields(stored[name]), ...asFields(part) }]);
    return exchangeConfig(relay, { ...changes, ...Object.fromEntries(whole) });
  });

/** The cloud keeps the temple's settings as one object of the donor page: a change goes out on top of what it has. */
export const saveMerit = (relay: Relay, changes: Fields, filledFor?: string): Promise<DonateConfigAnswer> =>
  saveInTurn(relay, filledFor, async () => {
    const page = pageConfigOf(await exchangeConfig(relay));
    const congDuc: Fields = {
      thamGiaBxh: true,
      ...asFields(page?.congDuc),
      ...CONG_DUC_MAC_DINH,
      ...changes,
    };
    const tenChua = templeName(congDuc['tenChua']) || defaultTempleName(page);
    return exchangeConfig(relay, { congDuc: { ...congDuc, tenChua } });
  });

/** The key goes to the page that asked, and is kept nowhere. */
export async function renewWebhookSecret(relay: Relay, filledFor?: string): Promise<Fields> {
  refuseOtherAccount(relay.cloud, filledFor);
  const { answer } = await ask(relay, '/webhook-secret', {});
  if (typeof answer['secret'] !== 'string' || !answer['secret']) throw unreadable();
  const { memory } = relay;
  memory.setup = { ...memory.setup, hasWebhookSecret: true, webhookVerifiedAt: null, ready: false };
  relay.broadcast();
  return answer;
}

export async function refreshTop(relay: Relay): Promise<void> {
  const { memory, account, cloud } = relay;
  if (!memory.record.enabled || relay.steady() - memory.topAt < TOP_EVERY_MS) return;
  const askedAt = relay.steady();
  memory.topAt = askedAt;
  try {
    const { top } = asFields((await account.forOwner(() => cloud.donate('/top')))?.value);
    // A later question may have brought newer rows meanwhile.
    if (!Array.isArray(top) || memory.topAt !== askedAt) return;
    const rows = readTop(top);
    if (isDeepStrictEqual(rows, memory.record.top)) return;
    memory.record.top = rows;
    relay.commit();
  } catch {
    // The ticker keeps its rows.
  }
}
