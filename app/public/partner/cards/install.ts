// The two ways to install the app for a customer: the maker's tool for Windows, and one line for a Mac.
import { MAKER_SITE_URL } from '../../../common/cloud/addresses.ts';
import { copyText } from '../../shared/lib/copy-text.ts';
import { byId, el } from '../../shared/lib/dom.ts';

export function startInstall(toolUrl: string | undefined, commission: string): Promise<void> {
  // A "javascript:" address would run with this page's rights.
  const isWebAddress = toolUrl && /^https?:\/\//i.test(toolUrl);
  const href = isWebAddress ? toolUrl : `${MAKER_SITE_URL}/cai-nhanh-partner`;
  byId('windows-tool').append(
    el('a', { className: 'btn', href, target: '_blank', rel: 'noopener' }, 'Tải công cụ cài nhanh (Windows)'),
  );
  byId('install-commission').textContent = commission;
  byId('install').hidden = false;
  return napLenhMac();
}

/** The line carries the whole script, so the customer's Mac needs nothing from this machine. */
async function readMacCommand(): Promise<string | null> {
  const reply = await fetch('/partner/cai-nhanh-mac.sh', { cache: 'no-store' });
  // A lapsed login is redirected to the login page, with status 200.
  if (!reply.ok || reply.redirected) return null;
  const bytes = new Uint8Array(await reply.arrayBuffer());
  return `echo '${btoa(String.fromCharCode(...bytes))}' | base64 --decode | bash`;
}

async function napLenhMac(): Promise<void> {
  const command = await readMacCommand().catch(() => null);
  byId('mac-command').textContent = command
    ? "echo '…' | base64 --decode | bash   (lệnh dài — bấm nút để chép đủ)"
    : 'Không tải được lệnh cài Mac — tải lại trang.';
  if (!command) return;
  const button = byId<HTMLButtonElement>('copy-mac-command');
  button.disabled = false;
  button.onclick = async () => {
    const isCopied = await copyText(command);
    button.textContent = isCopied ? 'Đã chép — dán vào Terminal trên máy Mac' : 'Không chép được — thử lại';
  };
}
