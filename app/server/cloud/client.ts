// The only client of the maker's cloud service. The show never waits for it, and every call has a time limit.
import { hostname } from 'node:os';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import type { CloudRole, CloudStatus } from '../../types/cloud.ts';
import type { SettingsExportFile } from '../../types/settings-file.ts';
import { cloudError, flagsOf } from './cloud-error.ts';
import { Downloads, type Progress } from './downloads.ts';
import { type CloudOptions, type RequestOptions, ServiceLink, UNREADABLE_REPLY } from './service-link.ts';

export type { RequestOptions };

/** The number of a product that the service itself holds: 7 for "fx:7". */
export const soCuaFx = (id: string): number => Number(id.replace(/^fx:/, ''));

/**
 * Brings an older product into the shape of the newer listing, so that callers read one shape: id
 * 7 becomes "fx:7", from which `soCuaFx` gets the 7 back for the download. A missing description
 * becomes an empty text.
 */
function fromOlderListing(product: unknown): Fields {
  const { id, title, description, originalName, bytes, digest } = asFields(product);
  return { id: `fx:${id}`, nguon: 'fx', title, description: description ?? '', originalName, bytes, digest };
}

/** Every failure is a CloudError. */
export class Cloud {
  private readonly options: CloudOptions;
  private readonly link: ServiceLink;
  private readonly downloads: Downloads;

  constructor(options: CloudOptions) {
    this.options = options;
    this.link = new ServiceLink(options);
    // Downloads share this link, so they go out under the sign-in that `login` keeps on it.
    this.downloads = new Downloads(this.link, options.clock);
  }

  /**
   * Held in a field, an arrow function keeps its `this` even when it is passed on by itself; a
   * method would lose it.
   */
  request = (path: string, options?: RequestOptions): Promise<Fields> => this.link.request(path, options);
  amThanh = (path: string): Promise<Buffer> => this.link.amThanh(path);

  // The account

  baseUrl = (): string => this.link.baseUrl();
  now = (): number | null => this.link.now();
  /**
   * Goes by the token that is kept here and asks nobody, so a token that the service has since
   * ended still counts until a call is refused.
   */
  isLoggedIn = (): boolean => this.link.signIn.token() !== null;
  status = (): CloudStatus => ({ baseUrl: this.baseUrl(), ...this.link.signIn.facts() });
  vaiTro = (): CloudRole => this.link.signIn.vaiTro();

  async login(username: string, password: string): Promise<Fields | null> {
    const body = { username, password, deviceName: hostname() };
    const reply = await this.request('/api/auth/device/login', { auth: false, body });
    // Checked before anything is kept: a reply without a usable token ends as an unreadable one. A
    // missing account is no failure; it is kept and returned as null beside the username that was
    // typed.
    if (typeof reply.token !== 'string' || !reply.token) throw cloudError(UNREADABLE_REPLY);
    const account = isFields(reply.account) ? reply.account : null;
    this.link.signIn.keep(reply.token, username, account);
    return account;
  }

  /** The machine is signed out at once: a late answer must not end a sign-in that was made meanwhile. */
  async logout(): Promise<void> {
    // Started before the sign-in is forgotten, because the request is made in its name. A failure
    // is swallowed: the machine counts as signed out whether or not the service could be told.
    const told = this.request('/api/auth/logout', { method: 'POST' }).catch(() => {});
    this.link.signIn.forget();
    await told;
  }

  register = (phone: string, password: string, email: string) =>
    this.request('/api/auth/register', { auth: false, body: { phone, password, email } });

  // Backups

  async pushBackup(config: SettingsExportFile, note?: string): Promise<Fields> {
    const reply = await this.request('/api/config', { body: { config, note } });
    const { settings, clock } = this.options;
    // Reached only when the service has taken the backup; a failed push throws above and leaves
    // the earlier time standing.
    settings.set('cloud_last_backup_at', new Date(clock.now()).toISOString());
    return reply;
  }

  listBackups = () => this.request('/api/config');
  /**
   * `Number` lets no other text into the path: "12" asks for /api/config/12, while "12/x" becomes
   * /api/config/NaN.
   */
  fetchBackup = (id: string | number) => this.request(`/api/config/${Number(id)}`);
  deleteBackup = (id: string | number) => this.request(`/api/config/${Number(id)}`, { method: 'DELETE' });

  // The store

  async listCuaHang(): Promise<Fields> {
    try {
      return await this.request('/api/cua-hang?hoTro=goi,video-user');
    } catch (error) {
      // `pageStatus` falls back to `status`, so a 404 counts both as the service's own reply and
      // as a page in its place. Only then is the older listing asked; another failure, such as a
      // 500 or a lost connection, goes to the caller.
      const { status, pageStatus = status } = flagsOf(error);
      if (pageStatus !== 404) throw error;
      const { products } = await this.listStore();
      return {
        products: Array.isArray(products) ? products.map(fromOlderListing) : [],
        web: { noi: false, cu: true },
      };
    }
  }

  listStore = () => this.request('/api/store');
  xinQuyenTai = (id: string) => this.request('/api/cua-hang/quyen-tai', { body: { id } });
  /**
   * Takes the bare number and goes to the service with the token, whereas `downloadFromUrl` takes
   * a link from `xinQuyenTai` and sends no token.
   */
  downloadProduct = (productNumber: number, target: string, progress: Progress) =>
    this.downloads.downloadProduct(productNumber, target, progress);
  downloadFromUrl = (url: string, target: string, progress: Progress) =>
    this.downloads.downloadFromUrl(url, target, progress);

  // Partners

  partnerTongQuan = () => this.request('/api/partner/tong-quan');
  ganPartner = (ve: string) => this.request('/api/partner/gan', { body: { ve } });
  partnerNhanTien = () => this.request('/api/partner/nhan-tien');
  partnerLuuNhanTien = (body: Fields) => this.request('/api/partner/nhan-tien', { body });
  chuPartner = () => this.request('/api/chu/partner');
  chuDatPartner = (body: { so: string; lam: boolean; ten: unknown }) =>
    this.request('/api/chu/partner/vai-tro', { body });
  chuChiTra = (body: { partnerId: string; ghiChu: unknown }) =>
    this.request('/api/chu/partner/chi-tra', { body });
  /**
   * The id is escaped because it stands in a query: "a&b" goes out as a%26b and stays one value.
   */
  chuNhanTien = (partnerId: string) =>
    this.request(`/api/chu/partner/nhan-tien?partnerId=${encodeURIComponent(partnerId)}`);

  // Other features

  veKenhSom = () => this.request('/api/cap-nhat/ve');
  xinVeStudio = (tiep = '/studio') => this.request('/api/studio/ve-vao', { body: { tiep } });
  /**
   * The suffix is appended as it stands, so it must bring its own slash or question mark: "/x"
   * gives /api/hu-qua-ai/x, and an empty one the bare address.
   */
  huQuaAi = (suffix = '', options?: RequestOptions) => this.request(`/api/hu-qua-ai${suffix}`, options);
  donate = (suffix = '', options?: RequestOptions) => this.request(`/api/donate${suffix}`, options);
  donateAmThanh = (suffix: string) => this.amThanh(`/api/donate${suffix}`);
  /**
   * `giuPhien` stands after the spread, so the options of a caller cannot switch it off.
   */
  chua = (suffix = '', options?: RequestOptions) =>
    this.request(`/api/chua${suffix}`, { ...options, giuPhien: true });
  chuaAmThanh = (suffix: string) => this.amThanh(`/api/chua${suffix}`);
}
