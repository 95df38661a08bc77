// The tutorial buttons: an element with data-video-huong-dan="<key>" gets a link to its feature's video.
import { addStyles, el } from './lib/dom.ts';
import styles from './lib/video-huong-dan.css' with { type: 'text' };

const FEATURES: Record<string, string> = {
  'bat-dau': 'Kết nối TikTok LIVE',
  'phat-video-tu-dong': 'Hiệu ứng tự động',
  tapdesk: 'Tapdesk',
  'donate-thiet-lap': 'Trang Donate',
  sepay: 'Kết nối SePay',
  'bxh-tha-tim': 'Bảng xếp hạng thả tim',
  'bang-qua-tang': 'Bảng quà tặng',
  'hu-qua': 'Hủ quà',
  'vong-quay': 'Vòng quay may mắn',
  'khung-vinh-danh': 'Khung vinh danh',
  'user-tim-doi': 'Hiệu ứng vào phòng & Tim đội',
  'tro-choi-nang-cap': 'Trò chơi nâng cấp',
};

/** On the advanced-features page the video follows the section on show. */
const BY_SECTION = 'theo-muc';
const SECTIONS: Record<string, string> = {
  likeboard: 'bxh-tha-tim',
  qua: 'bang-qua-tang',
  hu: 'hu-qua',
  vongquay: 'vong-quay',
  vinhdanh: 'khung-vinh-danh',
  vaophong: 'user-tim-doi',
};

const videoOf = (feature: string): string =>
  `https://www.youtube.com/results?search_query=${encodeURIComponent(`Velmora hướng dẫn ${feature}`)}`;

function draw(button: HTMLAnchorElement, label: HTMLElement, anchorKey: string): void {
  const key = anchorKey === BY_SECTION ? SECTIONS[location.hash.slice(1) || 'likeboard'] : anchorKey;
  const feature = key && FEATURES[key];
  button.hidden = !feature;
  if (!feature) return;
  button.href = videoOf(feature);
  button.title = `Mở video hướng dẫn ${feature} trên YouTube`;
  label.textContent = `Video hướng dẫn ${feature}`;
}

function addButton(anchor: HTMLElement): void {
  anchor.dataset['videoDaGan'] = '1';
  const label = el('span');
  const button = el('a', { className: 'nut-video-hd', target: '_blank', rel: 'noopener' }, el('i'), label);
  // a heading that folds its section must not take this click for its own
  button.addEventListener('click', event => event.stopPropagation());
  if (anchor.dataset['videoCho'] === 'trong') anchor.append(button);
  else anchor.after(button);

  const key = anchor.dataset['videoHuongDan'] ?? '';
  draw(button, label, key);
  if (key !== BY_SECTION) return;
  // the page replaces the fragment without navigating, which fires no event of the browser's
  for (const type of ['hashchange', 'vzl-muc-con'])
    window.addEventListener(type, () => draw(button, label, key));
}

function bind(): void {
  addStyles('video-huong-dan-css', styles);
  const anchors = document.querySelectorAll<HTMLElement>('[data-video-huong-dan]:not([data-video-da-gan])');
  for (const anchor of anchors) addButton(anchor);
}

if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', bind);
else bind();
