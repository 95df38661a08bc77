// The card that signs this machine in to the maker's cloud, and keeps the set-up there.
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { loadStore } from '../store/tab.ts';
import { backUpNow, toggleBackups } from './backups.ts';
import { loadDaNho, signIn, signOut, signUp } from './sign-in.ts';
import { loadCloudStatus } from './status.ts';

const markup = () => `
  <header class="card-head">
    <h2 class="flex items-center gap-2">${vzlIcon('cloud-backup')} Tài khoản đám mây</h2>
    <div class="card-tools"><span id="cloud-badge" class="badge badge-neutral">Đang kiểm tra…</span></div>
  </header>
  <p class="hint" title="Sao lưu thiết lập lên tài khoản của bạn, rồi lấy lại trên máy khác mà không phải chép file qua USB. Video vẫn nằm trên máy này, và máy nhận cũng phải có sẵn video thì luật mới nối lại được.">Sao lưu thiết lập lên tài khoản. <b>Không kèm video.</b></p>
  <form id="cloud-login" class="mt-4 flex flex-wrap items-end gap-3" hidden>
    <label class="field grow basis-52"><span>Tên đăng nhập</span><input id="cloud-username" class="input" type="text" autocomplete="username"></label>
    <label class="field grow basis-52"><span>Mật khẩu</span><input id="cloud-password" class="input" type="password" autocomplete="current-password"></label>
    <button id="btn-cloud-login" class="btn btn-primary">${vzlIcon('login', 'vzl-icon--sm')} Đăng nhập</button>
    <button type="button" id="btn-cloud-register" class="btn">Tạo tài khoản…</button>
    <div class="basis-full"><label class="hint inline-flex items-center gap-2"><input id="cloud-ghi-nho" type="checkbox" checked> Ghi nhớ đăng nhập trên máy này</label></div>
  </form>
  <div id="cloud-account" class="mt-4" hidden>
    <div class="flex flex-wrap gap-3">
      <button type="button" id="btn-cloud-backup" class="btn btn-primary">${vzlIcon('cloud-backup', 'vzl-icon--sm')} Sao lưu ngay</button>
      <button type="button" id="btn-cloud-list" class="btn">${vzlIcon('restore', 'vzl-icon--sm')} Bản đã lưu…</button>
      <button type="button" id="btn-cloud-logout" class="btn">${vzlIcon('logout', 'vzl-icon--sm')} Đăng xuất</button>
    </div>
    <p id="cloud-note" class="hint mt-3"></p>
    <div id="cloud-backups" class="rows mt-4 border-t pt-4" hidden></div>
  </div>`;

export function startCloud(section: HTMLElement): void {
  section.innerHTML = markup();
  byId('cloud-login').onsubmit = event => {
    event.preventDefault();
    void signIn();
  };
  byId('btn-cloud-register').onclick = () => void signUp();
  byId('btn-cloud-backup').onclick = () => void backUpNow();
  byId('btn-cloud-list').onclick = toggleBackups;
  byId('btn-cloud-logout').onclick = () => void signOut();
}

export async function loadCloud(): Promise<void> {
  await loadCloudStatus();
  await loadDaNho();
  await loadStore(true);
}
