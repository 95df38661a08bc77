// The way of every live event through the server: which module gets it, and in which order.
import type { LiveEvent, ReaderStatusName } from '../../types/live.ts';
import { chongNgu } from '../chrome/chong-ngu-mac.ts';
import { announceAccount } from '../live/tiktok-account.ts';
import type { Modules } from '../modules.ts';
import { fanOut, type StepTable } from './fan-out.ts';

/** The show is over or the connection dropped for a moment: the two cannot be told apart. */
const SESSION_FINISHED: ReaderStatusName[] = ['waiting', 'disconnected'];

const isRealGift = ({ type, meta }: LiveEvent): boolean => type === 'gift' && !meta.thu;

/** What the ledger books. The price of one unit is the one that tagging has filled in. */
function ledgerEntryOf({ user, meta }: LiveEvent) {
  const xu = (Number(meta.diamonds) || 0) * Math.max(1, Number(meta.repeatCount) || 1);
  return { userId: meta.userId, id: meta.uniqueId, ten: user, avatar: meta.avatar, xu };
}

/** What starts an effect, and the session marks of the same modules, which no gift may overtake. */
const atOnce = ({ io, live, triggerEngine, giftLog }: Modules): StepTable => ({
  event: {
    tag: event => triggerEngine.tagEvent(event),
    io: event => io.emit('live-event', event),
    giftLog: event => giftLog.add(event),
    live: event => live.hear(event),
    trigger: event => triggerEngine.handleEvent(event),
  },
  'combo-buoc': {
    tag: step => triggerEngine.tagEvent(step),
    combo: step => triggerEngine.buocCombo(step),
  },
  status: {
    'connection-status': status => io.emit('connection-status', status),
    'gift-log-session': ({ status }) => {
      if (SESSION_FINISHED.includes(status)) giftLog.finishSession();
      if (status === 'idle') giftLog.endSession('người dùng ngắt kết nối');
    },
  },
  'live-over': {
    queues: over => triggerEngine.dropLeftOvers(over),
    pages: over => io.emit('live-over', over),
  },
  'session-start': {
    'gift-log-session': start => giftLog.startSession(start),
  },
});

/** Everything that no effect waits for. */
const inTurn = (modules: Modules): StepTable => ({
  event: {
    soXu: event => isRealGift(event) && modules.soXu.cong(ledgerEntryOf(event)),
    chua: event => isRealGift(event) && modules.chua.nhanQua(event),
    like: event => event.type === 'like' && modules.likeLeaderboard.handleLike(event),
    chuaTim: event => event.type === 'like' && modules.chua.nhanTim(event),
    chuaDen: event => modules.chua.nhanSuKien(event),
    lopPhu: event => modules.lopPhu.nhanSuKien(event),
    vongQuay: event => modules.vongQuay.nhanSuKien(event),
    vinhDanh: event => modules.vinhDanh.nhanSuKien(event),
  },
  'combo-buoc': {
    lopPhu: step => modules.lopPhu.nhanComboBuoc(step),
  },
  member: {
    member: viewer => modules.vaoPhong.nhanVaoPhong(viewer),
    'vinh-danh': viewer => modules.vinhDanh.nhanVaoPhong(viewer),
  },
  'len-cap-tim-doi': {
    'len-cap': rise => modules.vaoPhong.nhanLenCap(rise),
  },
  'chu-phong': {
    'chu-phong': host => modules.vaoPhong.datChuPhong(host),
    'chua-anh': () => modules.chua.broadcast(),
  },
  'binh-luan': {
    'chua-xac-minh': comment => modules.chua.nhanBinhLuan(comment),
  },
  status: {
    'chong-ngu': ({ status }) => chongNgu.theoTrangThai(status),
  },
  'session-start': {
    like: start => modules.likeLeaderboard.enterRoom(start),
    lopPhu: start => modules.lopPhu.batDauPhien(start),
    vinhDanh: start => modules.vinhDanh.batDauPhien(start),
    // Pages that were opened before Chrome ran could not know the account.
    'account-state': () => announceAccount(modules.io),
  },
  'gifts-updated': {
    'gifts-updated': payload => modules.io.emit('gifts-updated', payload),
  },
});

export function wireLiveEvents(modules: Modules): void {
  fanOut(modules.tiktokConnection, { atOnce: atOnce(modules), inTurn: inTurn(modules) });
}
