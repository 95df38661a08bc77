// The navigation table, and which of its rows a page lights.

interface Look {
  label: string;
  /** A symbol of the shared sprite. */
  icon?: string;
  emoji?: string;
}

/** A row below a lit item: another page, or a section of the parent's page. */
export interface SubItem extends Look {
  href?: string;
  /** The section's name after "#". */
  muc?: string;
  /** The key of the group in which the row stands. */
  url?: string;
  moi?: boolean;
}

export interface NavItem extends Look {
  /** Without the slash at the end. */
  href: string;
  nhan?: string;
  /** The paths that light the item; its own when left out. */
  khop?: string[];
  con?: SubItem[];
  /** Captions of the sub-rows' groups by their key. */
  nhomUrl?: Record<string, string>;
}

export const NAV_ITEMS: NavItem[] = [
  {
    href: '/admin',
    icon: 'live-connect',
    label: 'Trò chơi Tự Động',
    con: [{ href: '/admin', icon: 'auto-effects', label: 'Phát Video Tự Động' }],
  },
  { href: '/deck', icon: 'tapdesk', label: 'Tapdesk' },
  {
    href: '/donate-admin',
    icon: 'gift-board',
    label: 'Donate',
    khop: ['/donate-admin', '/chua-admin'],
    con: [
      { href: '/donate-admin', icon: 'gift-board', label: 'Trang Donate' },
      { href: '/chua-admin', emoji: '🪷', label: 'Trò chơi nâng cấp', moi: true },
    ],
  },
  {
    href: '/likeboard-admin',
    icon: 'overlay',
    label: 'Tính năng nâng cao',
    nhomUrl: { lopphu: 'URL lớp Phủ', vaophong: 'URL User và Tim đội' },
    con: [
      { muc: 'likeboard', icon: 'like-ranking', label: 'BXH thả tim', url: 'lopphu' },
      { muc: 'qua', icon: 'gift-board', label: 'Bảng quà tặng', url: 'lopphu' },
      { muc: 'hu', icon: 'gift-catalog', label: 'Hủ quà', url: 'lopphu', moi: true },
      { muc: 'vongquay', icon: 'lucky-wheel', label: 'Vòng quay may mắn', url: 'lopphu', moi: true },
      { muc: 'vinhdanh', icon: 'like-ranking', label: 'Khung vinh danh', url: 'lopphu', moi: true },
      { muc: 'vaophong', icon: 'account', label: 'User & Tim đội', url: 'vaophong', moi: true },
    ],
  },
  { href: '/vzl-studio', emoji: '🎨', label: 'VZL Studio', nhan: 'SẮP RA MẮT' },
];

/** "/admin" covers "/admin/" and everything below, not "/admins". */
export const isUnderPath = (path: string, href: string): boolean =>
  path === href || path.startsWith(`${href}/`);

export const dangMo = (item: NavItem, path: string): boolean =>
  (item.khop ?? [item.href]).some(href => isUnderPath(path, href));

/** Which sub-rows are lit: a page by the path, a section by the fragment, the first one without a fragment. */
export const litSubItem = (
  row: { trang?: string | undefined; muc?: string | undefined },
  index: number,
  path: string,
  section: string,
): boolean =>
  row.trang !== undefined ? isUnderPath(path, row.trang) : section === '' ? index === 0 : row.muc === section;
