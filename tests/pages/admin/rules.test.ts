// The rules card against the real server: each kind of rule is made, tested, edited.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { after, before, test } from 'node:test';
import { isDeepStrictEqual } from 'node:util';
import type { Browser, Page } from 'playwright-core';
import type { PlaybackActivity, PlaySoundMessage } from '../../../app/types/playback.ts';
import type { LibraryVideo, ListedRule } from '../../../app/types/rows.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { launchBrowser, toast } from '../../support/browser.ts';
import { makeClip } from '../../support/clips.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { formOf } from '../../support/requests.ts';
import { RunningServer } from '../../support/running-server.ts';
import { until } from '../../support/until.ts';

let server: RunningServer;
let obs: FakeObs;
let browser: Browser;
let page: Page;
/**
 * Handed to the browser at its launch and required to be empty when all is over.
 */
const errors: Error[] = [];

before(async () => {
  [server, obs] = await Promise.all([RunningServer.start(), FakeObs.start()]);
  await server.call('PUT /api/obs', { url: obs.url, bat: true });
  browser = await launchBrowser(errors);
  page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
});
after(async () => {
  // The browser goes first, so that no open page loses its server while it still makes requests.
  await browser.close();
  await Promise.all([server.stop(), obs.stop()]);
  // Comes last, so that a failure here leaves nothing running.
  assert.deepEqual(errors, []);
});

/**
 * Made once while the file loads; each upload is built from these bytes.
 */
const clipBytes = readFileSync(makeClip(`${dataRoot}/clip.webm`, { seconds: 8, width: 90, height: 160 }));
/** Clips of one picture that differ as files. */
async function sendClip(name: string): Promise<LibraryVideo> {
  // The name is also added after the video data, so two clips with different names never have the
  // same bytes.
  const video = new File([clipBytes, name], name, { type: 'video/webm' });
  return (await server.call('POST /api/videos', formOf({ video }))).data;
}

/** A tone; a recording made in a browser does not tell its length. */
function makeSound(path: string, ...options: string[]): Buffer<ArrayBuffer> {
  // The options stand between the input and the output path, so ffmpeg applies them to the output.
  // The tone lasts 4 seconds, which the positions on the wave below count on.
  ffmpeg('-f', 'lavfi', '-i', 'sine=d=4', ...options, path);
  return readFileSync(path);
}

/**
 * The newest rule comes first in this answer; tests that read the first entry right after a save
 * rely on that.
 */
const rules = async (): Promise<ListedRule[]> => (await server.call('GET /api/triggers')).data;
const form = () => page.locator('#rule-form');
/**
 * Matches a part of the row's text, so a rule can be found by its name, its overlay or its action.
 * The words must fit one row, as Playwright refuses to click when several match.
 */
const row = (name: string) => page.locator('.luat-bang tr').filter({ hasText: name });
const newRule = () => page.getByRole('button', { name: 'Thêm luật' }).click();

/**
 * The position is read instead of the value, since the tests ask for the first option, whatever it
 * holds.
 */
const chosenIndex = (label: string) =>
  form()
    .getByLabel(label)
    .evaluate(select => (select as HTMLSelectElement).selectedIndex);

/**
 * The form closes only after a successful save, so the wait is the check. A test that expects a
 * refusal has to press the button itself, or this would run into its timeout.
 */
async function save(): Promise<void> {
  await form().getByText('Lưu luật').click();
  await form().waitFor({ state: 'hidden' });
}

/** What the preview plays just now. */
const clipOnAir = () =>
  page
    .frames()
    .at(-1)!
    .evaluate(() => {
      // A clip counts as playing once its time has moved past 0; one that is merely loaded or has
      // been stopped does not.
      const video = document.querySelector('video');
      return video && !video.paused && video.currentTime > 0 ? video.currentSrc : '';
    })
    .catch(() => ''); // on its way to another overlay

// Has to run first, while the library is still empty.
test('a rule needs a clip or a sound to play', async () => {
  await page.goto(`${server.url}/admin/`);
  await page.getByText('Chưa có luật nào.').waitFor();
  await newRule();
  await toast(page, 'Tải lên ít nhất 1 video hoặc 1 file âm thanh trước đã').waitFor();
  // This question does not wait, so it comes after the toast, when the page has already decided
  // not to open the form.
  assert.equal(await form().isVisible(), false);
});

test('the test of a clip rule plays that clip, on the overlay of the rule', async () => {
  const first = await sendClip('Pháo hoa.webm');
  // A second, newer clip makes the choice below a real one: with a single clip in the library, the
  // wrong one could not be played.
  await sendClip('Mưa tim.webm');
  await server.call('POST /api/channels', { name: 'Màn phụ' });
  // The clips and the overlay were made behind the page's back, so it has to load them anew.
  await page.reload();
  await newRule();
  await form().getByLabel('Tên quà').fill('Rose');
  await form().getByLabel('Video sẽ phát').selectOption('Pháo hoa.webm');
  await form().getByLabel('Phát trên overlay').selectOption('hieuung2');
  await save();
  // the preview goes to the rule's overlay first, or the clip would miss it
  await page.locator('#luat-xem-kenh').selectOption('hieuung1');
  // The preview stands on hieuung1 and the rule plays on hieuung2, so the clip can show up only if
  // the test moves the preview there.
  await row('Rose').getByLabel('Test').click();
  // The page reports the full address of the clip, of which the stored file name is the end.
  await until(async () => (await clipOnAir()).endsWith(first.filename));
  await page.getByText('Đang chạy: Pháo hoa.webm').waitFor();
});

test('an edit keeps the clip while the library grows, and all that another window saved meanwhile', async () => {
  // The rule as it was before the edit; its clip and gift are compared with and put back later.
  const [rule] = await rules();
  await row('hieuung1').getByLabel('Sửa').click();
  await form().getByText('Đang sửa: hieuung1').waitFor();
  await sendClip('Mới nhất.webm');
  // From here on the form is open with old values, while the server gets a new state, clip and
  // volume for the same rule. Saving must send none of the old ones.
  await server.call(`PATCH /api/triggers/${rule!.id}/enabled`, { enabled: false });
  // Calls a function of the page itself, so that its list of clips grows under the open form.
  await page.evaluate('loadVideos()');
  const [newestClip] = (await server.call('GET /api/videos')).data;
  const there = { video_id: newestClip.id, volume: 30 };
  assert.equal((await server.call(`PUT /api/triggers/${rule!.id}`, there)).status, 200);
  await form().getByLabel('Người chơi').selectOption('Theo user (@ID TikTok)');
  // Mixed separators, doubled @ signs, capitals and a repeated name: the four entries become abc,
  // def and ghi, which the row then counts as 3 users.
  await form().getByLabel('@ID TikTok').fill('@Abc, abc;  @@Def\nghi');
  // The tags have to appear as plain text; the row is found below by these very characters.
  await form().getByLabel('Tên hiệu ứng').fill('Hoa <b>hồng</b>');
  await save();
  const [edited] = await rules();
  const { name, nguoi_choi, enabled, event_value, video_id, volume } = edited!;
  // The name and the players come from the form, the clip, volume and state from the other window.
  // The server lists a rule that is switched off with 0, not false.
  assert.deepEqual(
    { name, nguoi_choi, enabled, event_value, video_id, volume },
    {
      ...there,
      name: 'Hoa <b>hồng</b>',
      nguoi_choi: 'user:abc,def,ghi',
      enabled: 0,
      event_value: rule!.event_value,
    },
  );
  // Puts the first clip back, as the rule had it before the other window changed it.
  await server.call(`PUT /api/triggers/${rule!.id}`, { video_id: rule!.video_id });
  await row('Hoa <b>hồng</b>').getByText('3 user').waitFor();
  // The button shows the present state and not what a press would do: the rule is off, so it reads
  // "Tắt" before the press and "Bật" after it.
  await row('Hoa <b>hồng</b>').getByText('Tắt', { exact: true }).click();
  await row('Hoa <b>hồng</b>').getByText('Bật', { exact: true }).waitFor();

  // a rule without an overlay plays on the first one, whichever rule was open before
  await server.request('/api/triggers', {
    name: 'Không overlay',
    event_type: 'share',
    video_id: rule!.video_id,
  });
  await page.evaluate('loadRules()');
  await row('Không overlay').getByLabel('Sửa').click();
  assert.equal(await chosenIndex('Phát trên overlay'), 0);

  // a new rule starts on the first clip again, whatever was chosen before
  await newRule();
  assert.equal(await chosenIndex('Video sẽ phát'), 0);
});

// A press is a click only if the button goes down and up on the same element. If the reload on
// focus replaced the row between the two, the press would be lost.
test('the press that brings the window back counts, also when rules have fired meanwhile', async () => {
  const rule = row('Hoa <b>hồng</b>');
  await rule.getByText('Bật', { exact: true }).hover();
  // Fires the rule, so that the list fetched on focus differs from the one on the page and there
  // is something to redraw.
  await server.call('POST /api/connection/test', { event_type: 'gift', event_value: 'Rose' });
  await until(async () => (await rules()).some(({ last_triggered_at }) => last_triggered_at));
  await page.mouse.down();
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  // Waits with the mouse button still down until the new list has arrived; released earlier, the
  // press would not meet the redraw at all.
  await until(() => page.evaluate('rulesCache.some(rule => rule.last_triggered_at)'));
  await page.mouse.up();
  await rule.getByText('Tắt', { exact: true }).waitFor();
});

test('the switch of one rule leaves the rows of all others in place', async () => {
  // Holds the element itself and not a way to find it. Had the table been built anew, an equal row
  // would be there, but this one would no longer be in the document.
  const other = await row('Không overlay').elementHandle();
  await row('Hoa <b>hồng</b>').getByText('Tắt', { exact: true }).click();
  await row('Hoa <b>hồng</b>').getByText('Bật', { exact: true }).waitFor();
  assert.equal(await other?.evaluate(({ isConnected }) => isConnected), true);
});

test('what the server refuses is said in its words, and the form stays as it is', async () => {
  await newRule();
  await form().getByLabel('Loại sự kiện').selectOption('gift_range');
  await form().getByLabel('Từ', { exact: true }).fill('100');
  await form().getByLabel('Đến', { exact: true }).fill('50');
  // Pressed directly, because the save helper would wait for the form to close.
  await form().getByText('Lưu luật').click();
  await form().getByText('điểm cuối phải lớn hơn hoặc bằng điểm đầu').waitFor();
  assert.equal(await form().getByLabel('Đến', { exact: true }).inputValue(), '50');
  // An end of 0 stands for no upper limit: the rule is stored as "100-" and told as "from 100".
  await form().getByLabel('Đến', { exact: true }).fill('0');
  await save();
  assert.equal((await rules())[0]?.event_value, '100-');
  await row('từ 100').getByLabel('Xoá').click();
  // Deleting asks first, and the button in the dialog bears the same word as the one in the row.
  await page.getByRole('dialog').getByText('Xoá', { exact: true }).click();
  await row('từ 100').waitFor({ state: 'detached' });
});

test('a rule that switches OBS holds its scene, and its test does', async () => {
  await newRule();
  await form().getByLabel('Loại sự kiện').selectOption('follow');
  await form().getByLabel('Hành động').selectOption('obs_canh');
  await form().getByLabel('Chuyển OBS sang cảnh').selectOption('Game');
  await form().getByRole('textbox', { name: 'Giữ cảnh trong' }).fill('0,5');
  await save();
  await row('OBS → Game · 0,5s').getByLabel('Test').click();
  // The request for the scene has to be seen first. The usual scene is on air before the switch as
  // well, so waiting for it alone would prove nothing.
  await until(() => obs.requests.some(({ data }) => isDeepStrictEqual(data, { sceneName: 'Game' })));
  await page.getByText('xem kết quả trong OBS').waitFor();
  await until(() => obs.onAir === 'Chính');

  // The scene is gone from OBS, yet reading the list again must not change what the rule has
  // stored.
  obs.scenes.delete('Game');
  await row('OBS → Game').getByLabel('Sửa').click();
  await form().getByLabel('Đọc lại danh sách cảnh từ OBS').click();
  assert.equal(await form().getByLabel('Chuyển OBS sang cảnh').inputValue(), 'Game');
  await form().getByText('Hủy').click();

  // the words over the preview give way to the next clip
  const channel_id = Number(await page.locator('#luat-xem-kenh').inputValue());
  const [clip] = (await server.call('GET /api/videos')).data;
  await server.call('POST /api/connection/test', { event_type: 'gift', video_id: clip.id, channel_id });
  await page.getByText('xem kết quả trong OBS').waitFor({ state: 'hidden' });
});

test('a sound is uploaded, cut on its wave, heard and played by the speaker page', async () => {
  // This connection plays the part of the speaker page: it joins as one with nothing sounding and
  // collects the sounds it is told to play.
  const speaker = server.connect();
  const played: PlaySoundMessage[] = [];
  speaker.on('play-sound', message => played.push(message));
  speaker.emit('join-loa-may', { dangKeu: [] });

  await newRule();
  await form().getByLabel('Loại sự kiện').selectOption('like');
  await form().getByLabel('Ngưỡng số like').fill('500');
  await form().getByLabel('Hành động').selectOption('am_thanh');
  await form().getByText('Chưa chọn file âm thanh').waitFor();
  const buffer = makeSound(`${dataRoot}/tone.mp3`);
  await form()
    .locator('input[type=file]')
    .setInputFiles({ name: 'tiếng chuông.mp3', mimeType: 'audio/mpeg', buffer });
  await form().getByText('— file dài 4 giây').waitFor();

  // The strip shows 4 seconds. The handles go to 0.25 and 0.75, which is 1 s and 3 s. The segment
  // between them has its middle at 0.5; dragged to 0.6 it moves by 0.4 s, to 1.4 s and 3.4 s. The
  // tolerance of 0.1 s allows for whole pixels.
  await drag('.cat-tay-dau', 0.25);
  await drag('.cat-tay-cuoi', 0.75);
  await drag('.cat-doan', 0.6);
  const [start, end] = [form().getByLabel('Từ giây'), form().getByLabel('đến giây')];
  const cut = [await start.inputValue(), await end.inputValue()].map(Number);
  assert.ok(Math.abs(cut[0]! - 1.4) < 0.1 && Math.abs(cut[1]! - 3.4) < 0.1, String(cut));
  // At the right edge the end is left open instead of being written as 4, so the sound plays to
  // the end of its file.
  await drag('.cat-tay-cuoi', 1);
  assert.equal(await end.inputValue(), '');

  // The whole file is played here, which leaves about 4 seconds to press the stop button.
  await start.fill('0');
  await page.getByText('Bắn thử luật đang sửa').click();
  await form().getByText('Dừng', { exact: true }).click();
  await start.fill('1,5');
  await end.fill('3');
  await form().getByText('Nghe thử', { exact: true }).click();
  await form().getByText('Nghe thử', { exact: true }).waitFor();
  await save();
  const saved = row('🔊 tiếng chuông.mp3 · 1.5s → 3s');
  // The window is 900 high; a row within the top 200 shows that the page has scrolled back to the
  // table after the form closed.
  assert.ok((await saved.boundingBox())!.y < 200, 'the rules have taken the place of the tall form');
  await saved.getByLabel('Test').click();
  const sound = await until(() => played[0]);
  assert.deepEqual([sound.startMs, sound.endMs, sound.volume], [1500, 3000, 100]);
  // The failure names the slot it was given with the order to play; the page turns that into a
  // message with the name of the file.
  speaker.emit('sound-loi', { slotId: sound.slotId });
  await toast(page, '“tiếng chuông.mp3”: Không phát được').waitFor();
});

/** Drags a part of the strip to a share of its width. */
async function drag(part: string, share: number): Promise<void> {
  // Both boxes are measured before the button goes down, as the dragged part moves along with the
  // mouse.
  const strip = (await form().locator('#rule-am-song').boundingBox())!;
  const from = (await form().locator(part).boundingBox())!;
  await page.mouse.move(from.x + from.width / 2, from.y + from.height / 2);
  await page.mouse.down();
  // Several steps give the page moves in between, as a hand would, instead of one jump.
  await page.mouse.move(strip.x + strip.width * share, strip.y + 20, { steps: 4 });
  await page.mouse.up();
}

test('a file that hides its length keeps the segment of its rule', async () => {
  // With this option the WebM file is written as a live stream, without its duration in the
  // header.
  const bytes = makeSound(`${dataRoot}/recorded.webm`, '-c:a', 'libopus', '-live', '1');
  const sound = new File([bytes], 'thu âm.webm', { type: 'audio/webm' });
  const { data } = await server.call('POST /api/sounds/tep', formOf({ sound }));
  const segment = { hanh_dong: 'am_thanh', sound_id: data.id, am_tu_ms: 1000, am_den_ms: 3000 };
  await server.call('POST /api/triggers', { name: 'Thu âm', event_type: 'share', ...segment });
  await page.evaluate('loadRules()');
  // the page does not know the file yet: no other one may take its place meanwhile
  const answer = Promise.withResolvers<void>();
  // Holds back the list of sounds once, so that the form opens with a rule whose file the page has
  // not heard of.
  await page.route('**/api/sounds', route => answer.promise.then(() => route.continue()), { times: 1 });
  await row('Thu âm').getByLabel('Sửa').click();
  assert.equal(await form().getByLabel('File âm thanh').inputValue(), '');
  // nor can it be reached at first
  await page.route(`**/${data.filename}`, route => route.abort());
  // Listening starts before the list is let through; otherwise the failed request could be over
  // before anyone waits for it. The range of a single byte tells it apart from other requests for
  // the file.
  const failure = page.waitForEvent('requestfailed', request => request.headers()['range'] === 'bytes=0-0');
  answer.resolve();
  await failure;
  // From now on the file can be loaded, so a further attempt of the page succeeds.
  await page.unroute(`**/${data.filename}`);
  // An empty status line says that the page is done with the file. An empty element may have no
  // size, so it is awaited as attached and not as visible.
  await page.locator('.cat-trang-thai:empty').waitFor({ state: 'attached' });
  await form().getByLabel('Fade vào').fill('7000');
  await save();
  const saved = (await rules()).find(({ name }) => name === 'Thu âm')!;
  // The segment survives the time in which the length was unknown, and the fade of 7000 ms is held
  // to 5000.
  assert.deepEqual([saved.am_tu_ms, saved.am_den_ms, saved.am_fade_vao_ms], [1000, 3000, 5000]);
});

test('a clip that cannot be decoded is told where it would have played, until the next one plays there', async () => {
  const source = server.connect();
  const played: PlaybackActivity[] = [];
  source.on('playback-activity', message => played.push(message));
  // The file bears the name and type of a video but holds plain text, so the upload passes and
  // decoding fails in the browser.
  const video = new File(['no picture'], 'Hỏng.webm', { type: 'video/webm' });
  const { data } = await server.call('POST /api/videos', formOf({ video }));
  await server.call('POST /api/triggers', { event_type: 'share', video_id: data.id });
  await page.evaluate('loadRules()');
  await row('Hỏng.webm').getByLabel('Test').click();
  const warning = page.getByText('Không phát được clip này');
  await warning.waitFor();
  // Which overlay and which playing the warning belongs to; both are needed for the late report
  // below.
  const { channelId, playId } = played[0]!;
  const next = { event_type: 'gift', video_id: (await sendClip('Sau.webm')).id, channel_id: channelId };
  await server.call('POST /api/connection/test', next);
  await page.getByText('Đang chạy: Sau.webm').waitFor();
  // another source of the same overlay is late
  source.emit('playback-loi', { channelId, playId, video: data.filename, ly: 'loi-video' });
  // The report named a clip that is no longer the current one. The count at the end does not wait,
  // so the page first has to show that it is idle.
  await server.call('POST /api/controls/stop-all');
  await page.getByText('Đang rảnh').waitFor();
  assert.equal(await warning.count(), 0);
});

test('numbers are read as the page writes them, and only the button saves', async () => {
  const count = (await rules()).length;
  await newRule();
  // Enter in a text field would normally submit a form. All steps that follow need it still open.
  await form().getByLabel('Tên hiệu ứng').press('Enter');
  await form().getByLabel('Loại sự kiện').selectOption('gift_range');
  await form().getByLabel('Từ', { exact: true }).fill('10-99');
  await form().getByText('Lưu luật').click();
  await form().getByText('không phải là một số nguyên').waitFor();
  // The dot separates thousands here, so this is 1000 and not 1; the end is left open.
  await form().getByLabel('Từ', { exact: true }).fill('1.000');
  await save();

  await newRule();
  await form().getByLabel('Loại sự kiện').selectOption('like');
  await form().getByLabel('Ngưỡng số like').fill('10.000');
  await save();
  // New rules come first, so cutting the old number from the end leaves the two made here, the
  // like rule before the gift range. This needs at least one older rule, as a cut of 0 would
  // return nothing.
  const made = (await rules()).slice(0, -count);
  assert.deepEqual(
    made.map(({ event_value }) => event_value),
    ['10000', '1000-'],
  );
});

test('a sound whose upload ends late stays out of the rule that is open by then', async () => {
  await row('Thu âm').getByLabel('Sửa').click();
  const answer = Promise.withResolvers<void>();
  // The upload hangs until the promise is resolved, which gives time to open another rule.
  await page.route('**/api/sounds/tep', route => answer.promise.then(() => route.continue()), { times: 1 });
  const buffer = makeSound(`${dataRoot}/late.wav`);
  await form().locator('input[type=file]').setInputFiles({ name: 'muộn.wav', mimeType: 'audio/wav', buffer });
  await row('tiếng chuông.mp3').getByLabel('Sửa').click();
  const sounds = form().getByLabel('File âm thanh');
  answer.resolve();
  // Once the new file is among the options, the late answer has been dealt with and the choice can
  // be checked. Options of a closed list do not count as visible, hence attached.
  await sounds.getByText('muộn.wav').waitFor({ state: 'attached' });
  assert.match(await sounds.locator('option:checked').innerText(), /tiếng chuông/);
});
