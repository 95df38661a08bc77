const HOME = '/admin/';

/** Where a login leads: the page that asked for it, when it is one of this server, else the main page. */
export function trangTiep(next: string | null, loginUrl: string): string {
  if (!next?.startsWith('/')) return HOME;
  try {
    return new URL(next, loginUrl).origin === new URL(loginUrl).origin ? next : HOME;
  } catch {
    return HOME;
  }
}
