// The temple overlay in OBS, which is also the preview of the setup pages.
import { systemClock } from '../../common/clock.ts';
import { isFields } from '../../common/fields.ts';
import { every } from '../../common/timers.ts';
import type { TempleEffect, TempleFrameMessages } from '../../types/temple.ts';
import { openChannel } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';
import { linkToParent } from '../shared/lib/frame-link.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { dropLeftOvers } from '../shared/lib/left-overs.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { keepRegistered } from '../shared/lib/overlay-presence.ts';
import { Board } from './boards/board.ts';
import { ConstructionBox } from './boards/construction.ts';
import { ProgressCard } from './boards/progress-card.ts';
import { Top50Bar } from './boards/top50.ts';
import { ComboCard } from './gestures/combo.ts';
import { WoodenFish } from './gestures/fish.ts';
import { Lake } from './gestures/lake.ts';
import { showSmallRitual } from './gestures/small-rituals.ts';
import { bacCua, isGrand } from './page/figures.ts';
import { PageState } from './page/state.ts';
import { EffectQueue } from './scenes/queue.ts';
import { showScene } from './scenes/stage.ts';
import { Speakers } from './sound/speakers.ts';
import { Voices } from './sound/voices.ts';

/**
 * The alternating board changes every 12 seconds by the clock, with no message to announce it, so
 * a turn shows about a second late at worst.
 */
const TURN_CHECK_MS = 1000;
/** Often enough for the days to New Year to turn over at midnight. */
const REDRAW_MS = 60_000;
const RITUAL_KNOCK_GAP_MS = 350;

const query = new URLSearchParams(location.search);
const preview = query.get('preview') === '1';
const state = new PageState(systemClock, preview);
/**
 * A preview gets the same flag as a page opened with `muted=1`.
 */
const speakers = new Speakers(state, preview || query.get('muted') === '1');
/**
 * A function rather than a value, because a pause can also run out by time alone, with no new
 * package to tell the queue and the voices.
 */
const isPaused = () => state.dangTimDoi;
const voices = new Voices(systemClock, speakers, isPaused);
const queue = new EffectQueue(systemClock, {
  isPaused,
  voices,
  show: effect => showScene(effect, state),
  sound: effect => speakers.phatAm(effect),
});

const top50 = new Top50Bar(byId('top50'), state);
const board = new Board(byId('bang'), state);
const progress = new ProgressCard(byId('tien-do'), state);
const fish = new WoodenFish(byId('mo-go'), state, speakers);
const lake = new Lake(byId('ho'), state);
const construction = new ConstructionBox(byId('cong-trinh'), state);
const combo = new ComboCard(byId('mo-combo'), byId('bang'), state, speakers);

/**
 * Runs on every package, draft, resize, timer and once the fonts are in, so each draw must read
 * the state afresh and bear being repeated with nothing changed.
 */
function ve(): void {
  startBlocks({
    top50: () => top50.draw(),
    board: () => board.draw(),
    progress: () => progress.draw(),
    fish: () => fish.draw(),
    lake: () => lake.draw(),
    construction: () => construction.draw(),
    combo: () => combo.datViTriCombo(),
  });
}

/**
 * Tiers 2 and 3 wait their turn in the queue, which knows about pauses itself. Tiers 0 and 1
 * appear, knock and are read out at once, so during a pause they are dropped rather than kept for
 * later.
 */
function nhanNghiLe(ritual: TempleEffect<'nghi-le'>): void {
  if (isGrand(ritual)) queue.nhanHieuUng(ritual);
  else if (!state.dangTimDoi) {
    showSmallRitual(byId('le-bay'), ritual, state.khung.moGo);
    speakers.phatMo(ritual, RITUAL_KNOCK_GAP_MS);
    voices.docQua(ritual);
  }
}

/**
 * The shake of the construction box is skipped in a pause, but the strike itself is queued either
 * way.
 */
function nhanNghiep(strike: TempleEffect<'tao-nghiep'>): void {
  if (!state.dangTimDoi) construction.phaKhung(strike);
  queue.nhanNghiep(strike);
}

/**
 * Nothing is accepted while the overlay is hidden. The tier passes through `bacCua` first because
 * the handlers' tables are indexed with it, and the spread leaves the received message unchanged.
 * Kinds without a branch of their own go to the queue.
 */
function dispatch(effect: TempleEffect): void {
  if (!state.hien || !isFields(effect)) return;
  if (effect.loai === 'nghi-le') nhanNghiLe({ ...effect, bac: bacCua(effect) });
  else if (effect.loai === 'tao-nghiep') nhanNghiep({ ...effect, bac: bacCua(effect) });
  else if (effect.loai === 'den') lake.nhanDen(effect);
  else if (effect.loai === 'combo-mo') combo.nhanComboMo(effect);
  else queue.nhanHieuUng(effect);
}

function connect(): void {
  const channel = openChannel();
  keepRegistered(channel, {
    register: () => channel.emit('chua-register', { preview }),
    heartbeat: () => channel.emit('chua-heartbeat'),
  });
  // One test is applied to everything that can hold effects back: the scene queue, the lanterns of
  // the lake and the voices.
  dropLeftOvers(channel, isDropped => {
    for (const waiting of [queue, lake.lanterns, voices]) waiting.drop(isDropped);
  });
  channel.on('chua-trang-thai', goi => {
    if (!isFields(goi)) return;
    // Must be read before `take`, which overwrites the pause deadline. Only the change from
    // running to paused sinks the fish and clears the stage; a further package that still reports
    // a pause just restarts its 60-second limit.
    const wasPaused = state.dangTimDoi;
    state.take(goi);
    if (state.dangTimDoi && !wasPaused) {
      fish.sink();
      queue.yieldStage();
    }
    ve();
  });
  channel.on('chua-hieu-ung', dispatch);
  channel.on('chua-go-mo', stroke => fish.nhanGoMo(stroke));
}

/**
 * The draft stays in the state beside the last package and overrides its layout, so later packages
 * do not undo what is being edited on the parent page.
 */
function hearDrafts(): void {
  linkToParent<TempleFrameMessages, never>({ tag: 'type' }).on('vzl-chua-khung-draft', ({ khung }) => {
    state.draftKhung = khung;
    ve();
  });
}

function keepDrawn(): void {
  document.body.classList.toggle('is-preview', preview);
  window.addEventListener('resize', ve);
  every(systemClock, REDRAW_MS, 'redraw', ve);
  // The check is cheap, and the redraw happens only while the board is set to alternate.
  every(systemClock, TURN_CHECK_MS, 'board turn', () => state.khung.bang.noiDung === 'xen' && ve());
  // Draws once without waiting for a package, which lets a preview show its samples at once.
  ve();
}

/** Fetched only at its first use, a typeface would leave that effect without words, and its box mismeasured. */
async function loadFonts(): Promise<void> {
  // All faces are awaited whether they load or fail, so one broken font does not prevent the
  // redraw. That redraw is needed because boxes are placed by their measured width, which changes
  // with the typeface.
  const loads: Promise<FontFace>[] = [];
  document.fonts.forEach(face => void loads.push(face.load()));
  await Promise.allSettled(loads);
  ve();
}

startBlocks({ connect, hearDrafts, keepDrawn, loadFonts, waitingPage: () => preview || keepAliveInObs() });
