// Reads a viewer from the sender record that rides on nearly every message of the room. Levels and titles have
// no fields of their own there: they are badges. Whatever is missing reads as level 0 or as no title.
import type { TitleBadge, ViewerInfo } from '../../types/live.ts';
import type { WebcastBadge, WebcastImage, WebcastText, WebcastUser } from './webcast-records.ts';

/**
 * Badges of this scene and of SCENE_FAN_CLUB carry levels: docCap reads their numbers, and
 * docDanhHieu passes over them, so that their texts cannot be taken for a title.
 */
export const SCENE_GIFTER_LEVEL = 8;
export const SCENE_FAN_CLUB = 10;
const SUBSCRIBER_SCENES = [4, 7];
const TEN_DOI_TOI_DA = 40;

export const LA_HO_VE = /guard|h[oộ][ _-]?v[eệ]|守护|守護/i;
/**
 * "sub_" counts only at the start or after "/", "_" or "-": "badge/sub_1.png" matches, "unsub_1"
 * does not.
 */
const LA_SUPER_FAN = /(?:^|[/_-])sub_|subscri|super_?fan/i;
const BARE_LEVEL = /^(?:lv\.?\s*)?\d+$/i;

/** A level: a whole number above 0, else 0. */
export function so(value: unknown): number {
  // Missing or unreadable values become NaN and end as 0, as do negative and infinite ones; "25"
  // gives 25 and 3.9 gives 3.
  const number = Number(value);
  return Number.isFinite(number) && number > 0 ? Math.floor(number) : 0;
}

/** The number in a text such as "Lv.25". */
export const soTrongChu = (text: string | undefined): number => so(text?.match(/\d{1,3}/)?.[0]);

const urlAnh = (image: WebcastImage | undefined): string | null =>
  image?.urlList?.find(address => /^https?:\/\//i.test(address)) ?? null;

/** The @ID as compared and shown: without one leading "@". */
export const boA = (handle: string): string => handle.replace(/^@/, '');

/** The viewer's own @ID, "" when unknown. */
export const handleOf = (user: WebcastUser): string => boA(user.displayId ?? user.uniqueId ?? '');

/**
 * An empty id falls through to idStr too, which "??" would not do.
 */
export const userKey = (user: WebcastUser): string => user.id || user.idStr || '';

export const userLabel = (user: WebcastUser | undefined): string =>
  user?.nickname || user?.uniqueId || user?.displayId || 'Ai đó';

/**
 * The smallest picture wins. A size whose first address is missing or empty is passed over for the
 * next one.
 */
export function avatarUrl(user: WebcastUser | undefined): string | null {
  const sizes = [user?.avatarThumb, user?.avatarMedium, user?.avatarLarge];
  return sizes.find(size => size?.urlList?.[0])?.urlList?.[0] ?? null;
}

export const asList = (badges: WebcastBadge[] | WebcastBadge | undefined): WebcastBadge[] =>
  badges === undefined ? [] : Array.isArray(badges) ? badges : [badges];

/**
 * A badge that stands in both fields does no harm: the readers below take the highest level or the
 * first match.
 */
const badgesOf = (user: WebcastUser) => [...asList(user.badgeList), ...asList(user.badges)];

/**
 * NaN when the badge names no scene. That equals no scene, so such a badge gives no level, yet its
 * text can still make it a title.
 */
export const sceneOf = (badge: WebcastBadge): number =>
  Number(badge.sceneType ?? badge.badgeScene ?? badge.badgeSceneType);

/**
 * Each source that reads as 0 hands on to the next, so the logged levels go before the number in
 * the visible text.
 */
const levelOf = (badge: WebcastBadge): number =>
  so(badge.privilegeLogExtra?.level) ||
  so(badge.logExtra?.level) ||
  soTrongChu(badge.combine?.str) ||
  soTrongChu(badge.text?.defaultPattern) ||
  soTrongChu(badge.str?.str);

/**
 * Joins the badge's texts, picture names and addresses into one string, since a title may be
 * recognisable by any of them.
 */
function chuHuyHieu({ combine, text, str, image }: WebcastBadge): string {
  const pictures = [combine?.icon, image?.image];
  return [
    combine?.str,
    combine?.text?.key,
    combine?.text?.defaultPattern,
    text?.key,
    text?.defaultPattern,
    str?.str,
    ...pictures.map(picture => picture?.uri),
    ...pictures.flatMap(picture => picture?.urlList),
  ]
    .filter(Boolean)
    .join(' ');
}

const anhHuyHieu = (badge: WebcastBadge): string | null =>
  urlAnh(badge.combine?.icon) ?? urlAnh(badge.image?.image);

/** The viewer's gifter level and fan-club level, 0 when unknown. */
export function docCap(user: WebcastUser): { capTang: number; capTimDoi: number } {
  let capTang = 0;
  let capTimDoi = 0;
  for (const badge of badgesOf(user)) {
    const scene = sceneOf(badge);
    if (scene === SCENE_GIFTER_LEVEL) capTang = Math.max(capTang, levelOf(badge));
    if (scene === SCENE_FAN_CLUB) capTimDoi = Math.max(capTimDoi, levelOf(badge));
  }
  // The sender's own fields count only where no badge gave a level: with badges of 12 and 15 and a
  // pay grade of 20, capTang is 15.
  return {
    capTang: capTang || so(user.payGrade?.level),
    capTimDoi: capTimDoi || so(user.fansClub?.data?.level) || so(user.fansClubInfo?.fansLevel),
  };
}

const fanClubBadges = (user: WebcastUser) =>
  badgesOf(user).filter(badge => sceneOf(badge) === SCENE_FAN_CLUB);

/**
 * A picture on a fan-club badge goes before those in the club records.
 */
function anhTimDoi(user: WebcastUser): string | null {
  const pictures = [user.fansClubInfo?.badge, ...Object.values(user.fansClub?.data?.badge?.icons ?? {})];
  return firstText(fanClubBadges(user), anhHuyHieu) ?? firstText(pictures, urlAnh);
}

/**
 * An empty text counts as none, so the search goes on to the next item.
 */
function firstText<Item>(items: Item[], read: (item: Item) => string | null): string | null {
  for (const item of items) {
    const text = read(item);
    if (text) return text;
  }
  return null;
}

const docTimDoi = (user: WebcastUser): ViewerInfo['timDoi'] => ({
  cap: docCap(user).capTimDoi,
  diem: so(user.fansClubInfo?.fansScore) || null,
  anh: anhTimDoi(user),
});

/** The name of the room's fan club, "" when unknown. */
function docTenDoi(user: WebcastUser): string {
  // The badge may show the level in place of the name: "Lv.25" or "25" is passed over, "Team 25"
  // is taken as the name.
  const onBadge = firstText(fanClubBadges(user), badge => {
    const text = badge.combine?.str?.trim() ?? '';
    return BARE_LEVEL.test(text) ? null : text;
  });
  const name = onBadge ?? user.fansClub?.data?.clubName ?? user.fansClubInfo?.clubName ?? '';
  return name.trim().slice(0, TEN_DOI_TOI_DA);
}

/**
 * Used only when no badge shows a guardian; the icon is recognised by its name or addresses.
 */
function guardianIcon(user: WebcastUser): TitleBadge | null {
  const icons = [
    user.badgeImageList,
    user.realTimeIcons,
    user.newRealTimeIcons,
    user.mediaBadgeImageList,
  ].flatMap(images => images ?? []);
  const icon = icons.find(({ uri, urlList }) => LA_HO_VE.test([uri, ...(urlList ?? [])].join(' ')));
  return icon ? { anh: urlAnh(icon) } : null;
}

/** The titles a viewer wears: guardian and Super Fan. */
export function docDanhHieu(user: WebcastUser): Pick<ViewerInfo, 'hoVe' | 'superFan'> {
  let hoVe: TitleBadge | null = null;
  let superFan: TitleBadge | null = null;
  for (const badge of badgesOf(user)) {
    const scene = sceneOf(badge);
    if (scene === SCENE_GIFTER_LEVEL || scene === SCENE_FAN_CLUB) continue;
    const text = chuHuyHieu(badge);
    // Guardian is tested first, so a badge that fits both titles counts as guardian only. "??="
    // keeps the first badge found for each title.
    if (LA_HO_VE.test(text)) hoVe ??= { anh: anhHuyHieu(badge) };
    else if (SUBSCRIBER_SCENES.includes(scene) || LA_SUPER_FAN.test(text))
      superFan ??= { anh: anhHuyHieu(badge) };
  }
  const subscription = user.subscribeInfo;
  // The subscription alone is enough for the title; its picture is then looked for below, and also
  // fills in for a badge without one.
  if (subscription?.isSubscribedToAnchor === true) superFan ??= { anh: null };
  if (superFan)
    superFan.anh ??= urlAnh(subscription?.badge?.originImg) ?? urlAnh(subscription?.badge?.previewImg);
  return { hoVe: hoVe ?? guardianIcon(user), superFan };
}

/**
 * The fan-club level stands both in capTimDoi and in timDoi.cap; voiCapTimDoi replaces the two
 * together to keep them equal.
 */
export function docNguoiXem(user: WebcastUser): ViewerInfo {
  const id = handleOf(user);
  return {
    ten: user.nickname || id || 'Ai đó',
    id,
    userId: userKey(user) || null,
    avatar: avatarUrl(user),
    ...docCap(user),
    timDoi: docTimDoi(user),
    tenDoi: docTenDoi(user),
    ...docDanhHieu(user),
  };
}

/** The same viewer with a fan-club level that is known from elsewhere. */
export const voiCapTimDoi = (nx: ViewerInfo, cap: number): ViewerInfo => ({
  ...nx,
  capTimDoi: cap,
  timDoi: { ...nx.timDoi, cap },
});

/** The first viewer named inside a banner's texts. */
export function nguoiTrongChu(...texts: (WebcastText | undefined)[]): WebcastUser | undefined {
  // Texts are searched in the order given; pieces without a user, or whose user has neither id nor
  // nickname, are passed over.
  return texts
    .flatMap(text => text?.pieces ?? [])
    .map(piece => piece.userValue?.user)
    .find(user => user?.id || user?.nickname);
}
