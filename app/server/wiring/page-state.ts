// What the modules do for a page that connects. An OBS page cannot log in, so it must be able to draw from
// this alone.
import type { Steps } from '../../common/guarded.ts';
import type { PageSocket } from '../core/event-channel.ts';
import type { Modules } from '../modules.ts';

export interface PageSteps {
  /** The modules that hear their own pages. */
  attach: Steps<[PageSocket]>;
  /** The whole state, in the order in which pages expect it. */
  state: Steps<[PageSocket]>;
}

export const pageSteps = (modules: Modules): PageSteps => ({
  attach: [
    ['donate', page => modules.donate.attachSocket(page)],
    ['chua', page => modules.chua.attachSocket(page)],
  ],
  state: [
    // First: what a page holds back may start with the next state of its module.
    ['live-over', page => page.emit('live-over', modules.live.over)],
    ['donate-status', page => page.emit('donate-status', { enabled: modules.donate.enabled })],
    ['connection-status', page => page.emit('connection-status', modules.tiktokConnection.getStatus())],
    ['likeboard', page => page.emit('likeboard', modules.likeLeaderboard.getState())],
    ['lop-phu', page => page.emit('lop-phu', modules.lopPhu.getState())],
    ['hu-qua-du', page => page.emit('hu-qua-du', modules.lopPhu.getHu())],
    ['vong-quay', page => page.emit('vong-quay', modules.vongQuay.getState())],
    ['vao-phong', page => page.emit('vao-phong', modules.vaoPhong.getState())],
    ['vinh-danh', page => page.emit('vinh-danh', modules.vinhDanh.getState())],
    ['qua-dem', page => modules.triggerEngine.baoThoiGianQua(page)],
  ],
});
