/*
 * Settles what a frame shows and where its file lies. Preview requests are turned into the same
 * Greeting that an entry gives, so the name frame and the Top frame need no separate path for
 * samples.
 */
import { catChu, soTrongKhoang } from '../../../common/clean.ts';
import { frameFile, SAMPLE_AVATAR } from '../../../common/room-entry/artwork.ts';
import { DEFAULT_FRAME, LOI_CHAO_GOC } from '../../../common/room-entry/rules.ts';
import type { RoomEntryPayload, ViewerTitles } from '../../../types/room-entry.ts';
import type { ReviewRequest } from '../../../types/room-entry-preview.ts';

/** What a name frame or a Top frame shows of an entry. */
export type Greeting = ViewerTitles &
  Pick<RoomEntryPayload, 'nguoi' | 'avatar' | 'loiChao' | 'xu' | 'khung' | 'khungTop' | 'kieuTop'>;

/** Goes into the addresses of frames and Top clips; raise it when they are drawn anew. */
const version = '1';

/**
 * The number in the query makes a new address, so a browser does not go on using the copy it kept
 * under the old one.
 */
export const versioned = (url: string): string => `${url}?v=${version}`;

/**
 * An empty or null khung passes through as the url, and NameFrame then shows nothing.
 */
export const chonKhung = ({ khung }: Pick<Greeting, 'khung'>) => ({
  url: khung && frameFile(khung),
  loops: 1,
});

export function sampleViewer(level: number, isGuardian: boolean, isSuperFan: boolean): Greeting {
  return {
    nguoi: 'Tên người xem',
    avatar: SAMPLE_AVATAR,
    loiChao: LOI_CHAO_GOC,
    xu: null,
    khung: DEFAULT_FRAME,
    khungTop: 0,
    kieuTop: null,
    timDoi: level > 0 ? { cap: level, diem: null, anh: null } : null,
    hoVe: isGuardian ? { anh: null } : null,
    superFan: isSuperFan ? { anh: null } : null,
  };
}

export function luotXemTruoc({ capTimDoi, hoVe, superFan, ten }: ReviewRequest): Greeting {
  // The fraction is dropped after the range check, so 0.5 becomes level 0 and the viewer has no
  // timDoi.
  const level = Math.floor(soTrongKhoang(capTimDoi, 0, 100, 0));
  const nguoi = catChu(String(ten ?? '').trim(), 60) || 'Morvantine';
  return { ...sampleViewer(level, hoVe === true, superFan === true), nguoi };
}

export const VaoPhongDanhHieu = { chonKhung, luotXemTruoc, version };
