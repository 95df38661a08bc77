// The panel's tests: made-up viewers go through the real rules, past every switch and memory.
import { chuoi, soNguyen } from '../../common/clean.ts';
import type { Fields } from '../../common/fields.ts';
import { SAMPLE_AVATAR } from '../../common/room-entry/artwork.ts';
import { asksForLevel, SAMPLE_SCORE, topRankOf } from '../../common/room-entry/rules.ts';
import { levelBefore, maLuatLenCap } from '../../common/room-entry/tiers.ts';
import type {
  EntryTestReply,
  LevelUpTestReply,
  RankedViewer,
  RoomEntryPayload,
  RoomEntryRule,
  RoomEntryTurn,
} from '../../types/room-entry.ts';
import { timLuat } from './choice.ts';
import { nameOfRule, type PayloadSources, taoLuot, taoLuotLenCap } from './payloads.ts';
import { chuanId } from './rule.ts';

const LARGEST_SCORE = 1e9;

/**
 * The typed fields are unchecked input, so each number is held to a range and each empty text has
 * a fallback or stays empty. `capTimDoi` is read first because it also fills `timDoi.cap`, and the
 * two must agree.
 */
function madeUpViewer(typed: Fields, defaultName: string): RankedViewer {
  const capTimDoi = soNguyen(typed['capTimDoi'], 0, 100, 0);
  return {
    ten: chuoi(typed['ten'], 60) || defaultName,
    id: chuanId(typed['id']) || 'khach.thu',
    userId: null,
    avatar: (typeof typed['avatar'] === 'string' && typed['avatar']) || SAMPLE_AVATAR,
    capTang: soNguyen(typed['capTang'], 0, 100, 0),
    capTimDoi,
    timDoi: { cap: capTimDoi, diem: soNguyen(typed['diem'], 0, LARGEST_SCORE, 0), anh: null },
    tenDoi: chuoi(typed['tenDoi'], 40),
    hoVe: typed['hoVe'] ? { anh: null } : null,
    superFan: typed['superFan'] ? { anh: null } : null,
    hangTop: soNguyen(typed['hangTop'], 0, 4, 0),
    xu: soNguyen(typed['xu'], 0, LARGEST_SCORE, 0),
  };
}

function testEntry(
  rule: RoomEntryRule,
  viewer: RankedViewer,
  sources: PayloadSources,
): RoomEntryPayload | null {
  const entry = taoLuot(rule, viewer, sources);
  return entry && { ...entry, thu: true };
}

/**
 * Two kinds of silence can be told apart in the reply: with no matching rule both fields are null,
 * while a rule that has nothing to show gives its name and a null `luot`.
 */
export function rehearseEntry(typed: Fields, sources: PayloadSources): EntryTestReply {
  const viewer = madeUpViewer(typed, 'Khách thử');
  const rule = timLuat(sources.config.quyTac, viewer);
  return { luat: nameOfRule(rule), luot: rule && testEntry(rule, viewer, sources) };
}

export function rehearseLevelUp(typed: Fields, sources: PayloadSources): LevelUpTestReply {
  const { quyTac, thangCap } = sources.config;
  const capMoi = soNguyen(typed['capMoi'], 1, 100, 20);
  // Level 1 is handled apart because the range from 1 to `capMoi - 1` would be empty. With nothing
  // typed, `capMoi` is 20 and `capCu` 19.
  const capCu = capMoi === 1 ? 0 : soNguyen(typed['capCu'], 1, capMoi - 1, capMoi - 1);
  const rule = quyTac.find(({ id }) => id === maLuatLenCap(capMoi));
  if (!rule) return { luat: null, luot: null, loi: 'Thiếu luật bậc này' };
  const viewer = madeUpViewer(typed, 'Tovelin');
  const luot = taoLuotLenCap(rule, viewer, { capCu, capMoi }, sources);
  // Only a real boolean overrides the configured sound. `luot` was freshly built, so changing it
  // leaves the configuration alone.
  if (typeof typed['amThanh'] === 'boolean') luot.amThanh = typed['amThanh'];
  // A typed team name wins here, whereas `taoLuotLenCap` puts the configured name before the
  // viewer's.
  luot.tenDoi = viewer.tenDoi || luot.tenDoi;
  luot.tenChuPhong = chuoi(typed['tenChuPhong'], 40) || luot.tenChuPhong;
  // A rule or feature that is switched off still plays in a test; `tat` tells the panel that it
  // would stay silent live.
  return { luat: rule.ten, luot: { ...luot, thu: true }, tat: !rule.bat || !thangCap.bat };
}

export function rehearseRule(rule: RoomEntryRule, sources: PayloadSources): RoomEntryTurn | null {
  if (rule.loai === 'len-cap') {
    // The test rises by exactly one level into the rule's tier. When the level before is 0, it
    // shows a joining.
    const capCu = levelBefore(rule.tu ?? 0);
    const ten = capCu === 0 ? 'Tovelin' : 'Morvantine';
    return rehearseLevelUp({ ten, capCu, capMoi: capCu + 1, diem: SAMPLE_SCORE }, sources).luot;
  }
  // False, null and 0 all fall back to the sample levels below: a rule from level 30 gives 30 for
  // both, a rule from 0 gives 25 and 10.
  const level = asksForLevel(rule) && rule.tu;
  const standing = { capTang: level || 25, capTimDoi: level || 10, hangTop: topRankOf(rule) };
  const sample = { id: 'morvantine', ...standing, hoVe: true, superFan: true, xu: SAMPLE_SCORE };
  // The rule is played directly, not looked up with `timLuat`, so another rule that fits the
  // sample cannot take its place.
  return testEntry(rule, madeUpViewer(sample, 'Morvantine'), sources);
}
