const FEATURES = new Map([
  ['lopphu', 'Lớp phủ'],
  ['vaophong', 'User và Tim đội'],
  ['vinhdanh', 'Khung vinh danh'],
  ['vongquay', 'Vòng quay'],
  ['donate', 'Donate'],
  ['chua', 'Chùa Công Đức'],
]);

function slugOf(path: string): string {
  const [, slug = ''] = /([^/]+)\.live$/.exec(path) ?? [];
  try {
    return decodeURIComponent(slug);
  } catch {
    return '';
  }
}

/** What the browser source for one of the app's OBS addresses is called; empty for any other text. */
export function tenNguon(address: string): string {
  let url: URL;
  try {
    url = new URL(address);
  } catch {
    return '';
  }
  const slug = slugOf(url.pathname);
  if (!slug) return '';
  const isOverlay = url.pathname.startsWith('/morvantine/');
  const feature = FEATURES.get(slug) ?? (isOverlay ? `Phát Video ${slug}` : slug);
  const suffix = url.searchParams.get('khung') || url.searchParams.get('id');
  return ['VZL', feature, suffix].filter(Boolean).join(' ').slice(0, 60);
}
