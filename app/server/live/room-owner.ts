import { legible } from '../../common/clean.ts';
import { asFields, type Fields } from '../../common/fields.ts';
import { parseJson } from '../../common/parse-json.ts';
import { idTran } from '../../common/tiktok-id.ts';
import type { RoomOwner } from '../../types/live.ts';
import { boA } from './nguoi-xem.ts';
import type { ReaderEmit } from './reader-emit.ts';

const DO_SAU_TOI_DA = 8;

/** Messages carry pictures as lists of addresses, the LIVE page as plain addresses. */
function ownerAvatar({ avatarThumb, avatarMedium, avatarLarger }: Fields): string | null {
  const listed = [avatarThumb, avatarMedium].map(image => {
    const { urlList } = asFields(image);
    return Array.isArray(urlList) ? urlList[0] : null;
  });
  const address = [...listed, avatarMedium, avatarThumb, avatarLarger].find(
    each => typeof each === 'string' && each !== '',
  );
  return /^https?:\/\//.test(String(address)) ? String(address) : null;
}

/** Depth first, the first `user` of a `liveRoomUserInfo`. */
function findOwner(data: unknown, depth = 0): Fields | null {
  if (depth > DO_SAU_TOI_DA || data === null || typeof data !== 'object') return null;
  const { user } = asFields(asFields(data)['liveRoomUserInfo']);
  if (user) return asFields(user);
  for (const part of Object.values(data)) {
    const owner = findOwner(part, depth + 1);
    if (owner) return owner;
  }
  return null;
}

/** When the page has changed, the next gift names the owner. */
const ownerInBlock = (block: string): Fields | null =>
  block.includes('liveRoomUserInfo') ? findOwner(parseJson(block)) : null;

/** Learns whose room is being read. */
export class RoomOwners {
  private chuPhong: RoomOwner | null = null;
  private readonly username: () => string | null;
  private readonly emit: ReaderEmit;

  constructor(username: () => string | null, emit: ReaderEmit) {
    this.username = username;
    this.emit = emit;
  }

  /** `user` is a sender record or the page's own record of the streamer. */
  ganChuPhong(user: object, nguon: string): void {
    const fields = asFields(user);
    const id = boA(String(fields['displayId'] || fields['uniqueId'] || ''));
    const avatar = ownerAvatar(fields);
    if (!id || !avatar) return;
    // A guest of the room can receive gifts too.
    const streamer = this.username();
    if (streamer && idTran(streamer) !== idTran(id)) return;
    if (this.chuPhong?.id === id && this.chuPhong.avatar === avatar) return;
    this.chuPhong = { id, ten: legible(String(fields['nickname'] ?? '')) || id, avatar, nguon };
    this.emit('chu-phong', this.chuPhong);
  }

  docChuPhongTuTrang(username: string, dataBlocks: string[]): void {
    const owner = dataBlocks
      .values()
      .map(ownerInBlock)
      .find(found => found !== null);
    if (owner) this.ganChuPhong({ ...owner, uniqueId: owner['uniqueId'] || username }, 'trang-live');
  }
}
