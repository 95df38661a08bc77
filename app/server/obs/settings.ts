import { niemPhong, readSealedOrPlain } from '../core/secrets.ts';
import { docCongTac, settings } from '../store/index.ts';

const MAC_DINH_URL = 'ws://127.0.0.1:4455';

export interface ObsSettings {
  url: string;
  /** In plain, for the handshake only: it never leaves the server. */
  matKhau: string;
  bat: boolean;
}

/** Fields as a page sends them; an absent one stays as it is stored. */
export type ObsSettingsChange = { [Field in keyof ObsSettings]?: unknown };

export function docCauHinh(): ObsSettings {
  return {
    url: settings.get('obs_url') || MAC_DINH_URL,
    matKhau: readSealedOrPlain(settings.get('obs_mat_khau') ?? '') ?? '',
    bat: docCongTac('obs_bat'),
  };
}

export function ghiCauHinh({ url, matKhau, bat }: ObsSettingsChange): void {
  if (url !== undefined) settings.set('obs_url', String(url ?? '').trim() || MAC_DINH_URL);
  if (matKhau !== undefined) settings.set('obs_mat_khau', matKhau ? niemPhong(String(matKhau)) : '');
  if (bat !== undefined) settings.set('obs_bat', bat ? '1' : '0');
}
