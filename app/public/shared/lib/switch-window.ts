// One window shows either the setup pages or the control panel. The app switches a window of its own; in any
// other browser this tab goes there, and remembers from which setup page it came.
import { trongApp } from '../../../common/app-window.ts';
import { callApi } from './api.ts';
import { recall, remember } from './page-memory.ts';

const SETUP_PAGE = 'vzl-trang-thiet-lap';

const switchedByApp = async (view: 'bang-dieu-khien' | 'thiet-lap'): Promise<boolean> =>
  trongApp(navigator.userAgent) && (await callApi(`/api/cua-so/${view}`, { method: 'POST' })).ok;

export async function openControlPanel(): Promise<void> {
  if (await switchedByApp('bang-dieu-khien')) return;
  remember(SETUP_PAGE, location.href, 'sessionStorage');
  location.href = '/deck/pad.html?cheDo=app';
}

export async function openSetupPages(): Promise<void> {
  if (await switchedByApp('thiet-lap')) return;
  location.href = recall(SETUP_PAGE, 'sessionStorage') || '/admin/';
}
