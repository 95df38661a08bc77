// The cloud's state of the temple: cleaning it, and finding what is worth announcing between two polls.
import { chon, flagOf, soTrongKhoang } from '../../common/clean.ts';
import { congDucCua, PLAIN_TITLE } from '../../common/donations/merit.ts';
import { asFields, asList, type Fields, isFields } from '../../common/fields.ts';
import { CHE_DO, DANH_HIEU, DU_AN, TOP_LEVEL } from '../../common/temple/tables.ts';
import type * as Types from '../../types/temple.ts';
import { chu, floorWithin, labelOf, lowerVi, timeOf } from './text.ts';

const KHOA_RE = /^[0-9a-f]{8,64}$/;
const BOARD_ROWS = 20;
const PROMOTIONS_PER_POLL = 3;

/** A list of seven is repaired entry by entry; an older cloud calls the threshold `tu`. */
function levelsOf(value: unknown): Types.ProjectLevel[] {
  const given = asList(value).length === DU_AN.length ? asList(value) : [];
  return DU_AN.map((fixed, index) => {
    const { kc, tu, ten } = asFields(given[index]);
    const threshold = kc ?? tu;
    return {
      kc: Number.isSafeInteger(threshold) ? (threshold as number) : fixed.kc,
      ten: chu(ten, 60) || fixed.ten,
    };
  });
}

function projectOf({ kc, chiSo, ten, tiep, phanTram }: Fields, levels: Types.ProjectLevel[]) {
  const level = floorWithin(chiSo, 0, TOP_LEVEL);
  const nextName = chu(asFields(tiep)['ten'], 60) || (levels[level + 1]?.ten ?? '');
  return {
    kc: floorWithin(kc, 0),
    chiSo: level,
    ten: chu(ten, 60) || levels[level]!.ten,
    tiep: isFields(tiep) ? { ten: nextName, kc: floorWithin(tiep['kc'], 0) } : null,
    phanTram: soTrongKhoang(phanTram, 0, 100, 0),
  };
}

const boardOf = (value: unknown): Types.MeritBoardRow[] =>
  asList(value)
    .map(asFields)
    .filter(({ ten }) => typeof ten === 'string' && ten.trim())
    .slice(0, BOARD_ROWS)
    .map(({ ten, kc, chucVu, loai, hang, khoa }, index) => ({
      ten: chu(ten, 60) || PLAIN_TITLE,
      kc: floorWithin(kc, 0),
      chucVu: chu(chucVu, 40) || null,
      loai: loai === 'tiktok' ? 'tiktok' : 'thi-chu',
      hang: Number.isSafeInteger(hang) && (hang as number) > 0 ? (hang as number) : index + 1,
      khoa: typeof khoa === 'string' && KHOA_RE.test(khoa) ? khoa : null,
    }));

export function lamSachTrangThai(reply: unknown): Types.TempleWebState | null {
  const given = asFields(reply);
  if (!isFields(given['duAn'])) return null;
  const config = asFields(given['cauHinh']);
  const season = asFields(given['mua']);
  const cauHinh = {
    duAn: levelsOf(config['duAn']),
    danhHieu: congDucCua(config).danhHieu,
    tenChua: chu(config['tenChua'], 40) || null,
  };
  const boChua = given['boChua'] !== false;
  return {
    boChua,
    cheDo: chon(given['cheDo'], CHE_DO, null),
    chay: flagOf(given['chay'], boChua),
    tenChua: chu(given['tenChua'], 40) || cauHinh.tenChua || 'Chùa',
    mua: { ma: labelOf(season['ma'], 12), ten: chu(season['ten'], 30), den: timeOf(season['den']) },
    duAn: projectOf(given['duAn'], cauHinh.duAn),
    bxh: boardOf(given['bxh']),
    cauHinh,
  };
}

/** The rows that entered the Top 7 or climbed in it by new merit, best first. */
function risingRows(before: Types.MeritBoardRow[], after: Types.MeritBoardRow[]): Types.MeritBoardRow[] {
  // Mixing keys with names would make everybody look new.
  const hasKeys = [...before, ...after].every(({ khoa }) => khoa);
  const personOf = ({ khoa, loai, ten }: Types.MeritBoardRow) => (hasKeys ? khoa : `${loai}:${lowerVi(ten)}`);
  const byRank = (rows: Types.MeritBoardRow[]) => rows.toSorted((a, b) => a.hang - b.hang);
  // Of two rows with one name, the better one counts as that person.
  const previous = Map.groupBy(byRank(before), personOf);
  const present = new Set(after.map(personOf));
  const cutOff = after.length >= BOARD_ROWS ? after.at(-1)!.kc : -1;
  // A row that vanished above the cut-off was renamed or linked: its merit shows elsewhere and is no new gift.
  const movedMerit = before
    .filter(row => !present.has(personOf(row)) && row.kc > cutOff)
    .reduce((sum, { kc }) => sum + kc, 0);
  return byRank(after).filter(row => {
    const old = previous.get(personOf(row))?.[0];
    const hasClimbed = row.hang <= DANH_HIEU.length && (!old || old.hang > row.hang);
    return hasClimbed && row.kc - (old?.kc ?? 0) > movedMerit;
  });
}

export function soSanh(
  before: Types.TempleWebState | null,
  after: Types.TempleWebState | null,
): Types.TempleEffectBody[] {
  if (!before || !after || before.mua.ma !== after.mua.ma) return [];
  const effects: Types.TempleEffectBody[] = risingRows(before.bxh, after.bxh)
    .slice(0, PROMOTIONS_PER_POLL)
    .map(({ ten, hang, chucVu, loai, kc }) => {
      const danhHieu = chucVu ?? after.cauHinh.danhHieu[hang - 1]!;
      return { loai: 'danh-hieu', ten, hang, danhHieu, nguoi: loai, kc };
    });
  const { chiSo, ten, kc } = after.duAn;
  if (chiSo > before.duAn.chiSo) effects.push({ loai: 'nang-cap', tenChua: after.tenChua, chiSo, ten, kc });
  return effects;
}
