// The room-entry page: what OBS shows, the preview of the settings panel, or the review of the name frame.
import { systemClock } from '../../common/clock.ts';
import { openChannel, report } from '../shared/lib/channel.ts';
import { guarded } from '../shared/lib/guarded.ts';
import { dropLeftOvers } from '../shared/lib/left-overs.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { hearBannerMessages } from './banner/banner.ts';
import { VaoPhongDanhHieu } from './frames/choice.ts';
import { coChuNguon } from './frames/slots.ts';
import { Preview } from './preview/preview.ts';
import { startReview } from './preview/review.ts';
import { CHE_DO_CHINH, XEM_DANH_HIEU, XEM_TRUOC } from './stage/modes.ts';
import { Runner } from './stage/runner.ts';
import { Stage } from './stage/stage.ts';

/**
 * Joins channel, runner and stage: states configure the stage, entries go to the runner, and the
 * runner calls back into the stage. In settings mode the preview gives way before a run and
 * resumes after it.
 */
function playEntries(stage: Stage): void {
  const channel = openChannel();
  const preview = CHE_DO_CHINH ? guarded('preview', () => new Preview(stage)) : undefined;
  const runner = new Runner(systemClock, {
    begin() {
      preview?.giveWay();
      stage.boMau();
    },
    play: (turn, isCurrent) => stage.play(turn, isCurrent),
    clear: () => stage.donLuot(),
    // A page inside a frame stops at the first operand and reports nothing, so a preview does not
    // announce level-ups as the page on air would.
    announceLevelUp: dang => XEM_TRUOC || report(channel, 'tim-doi-dien', { dang }),
    rest() {
      // The finished turn is forgotten and the stage emptied before the preview resumes, so that
      // it finds no remains of the run.
      stage.luotDangDien = null;
      stage.donLuot();
      preview?.resume();
    },
  });

  channel.on('connect', () => channel.emit('am-dang-ky', { trang: 'vaophong', xemTruoc: XEM_TRUOC }));
  // Only a framed page can be silenced here, and only while the channel lists vaophong as true;
  // otherwise it gets its sound back.
  channel.on('am-nguon', pages => stage.silence(XEM_TRUOC && pages['vaophong'] === true));
  dropLeftOvers(channel, isDropped => runner.drop(isDropped));
  channel.on('vao-phong', state => {
    stage.configure(state.config);
    preview?.takeState(state);
  });
  channel.on('vao-phong-luot', turn => {
    if (!turn) return;
    preview?.nhoLuot(turn);
    runner.take(turn);
  });
}

if (!CHE_DO_CHINH && !XEM_DANH_HIEU) keepAliveInObs();
const stage = new Stage();
Object.assign(globalThis, {
  VZLThangCapTimDoi: stage.banner,
  VaoPhongDanhHieu,
  VaoPhongHienThi: { coChuNguon },
});
hearBannerMessages(stage.banner);
// The review wins when both query keys are present, and it leaves the entry channel of playEntries
// unopened.
if (XEM_DANH_HIEU) startReview(stage);
else playEntries(stage);
