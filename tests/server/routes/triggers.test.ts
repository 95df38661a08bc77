/*
 * Checks what the trigger routes accept, how accepted values read back, and when a change to a
 * rule cuts off its running effects. The engine is replaced by a stub that notes the ids it is
 * told to cut. The clip, the sound and the overlays are made or looked up once and their ids are
 * used throughout, while the rules are emptied before every test.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, describe, test } from 'node:test';
import { createTriggersRouter } from '../../../app/server/routes/triggers.ts';
import { db, overlayChannels, sounds, triggerRules, videos } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';

const { app, call } = await openApi({ '/api/triggers': createTriggersRouter() });
const cut: number[] = [];
// The router takes no engine as an argument, so it is supplied under this key of app.locals.
app.locals['triggerEngine'] = { boLuat: (id: number) => cut.push(id) };

const video_id = videos.create({ filename: 'a.webm', original_name: 'a.webm' }).id;
const sound_id = sounds.create({ filename: 'a.mp3', original_name: 'a.mp3' }).id;
const deckChannel = overlayChannels.firstOfKind('deck')!.id;

/**
 * The smallest valid body for each action. follow names no hanh_dong, which means the clip action.
 * The refusals below spoil one of these bodies in a single place.
 */
const follow = { event_type: 'follow', video_id };
const scene = { event_type: 'follow', hanh_dong: 'obs_canh', obs_canh: 'Cảnh' };
const sound = { event_type: 'follow', hanh_dong: 'am_thanh', sound_id };

const create = (body: unknown) => call('POST /api/triggers', body);

// Empties the rules but not cut, which is why tests that expect a cut read it with splice(0).
beforeEach(() => db.exec('DELETE FROM trigger_rules'));

describe('what may be saved', () => {
  const NAME_TAKEN = 'Tên hiệu ứng này đã dùng cho luật khác. Đặt tên khác đi.';
  // Several rows sit right at a limit: 61 characters, 600.1 seconds, an end equal to its start.
  // '0x' before the id guards against loose conversion, as Number('0x1') is 1 and would find a
  // clip. The name with toString: 1 cannot be turned into text at all and throws a TypeError if
  // tried, which must still end as a 400.
  const refused: [string, Record<string, unknown>][] = [
    ['event_type không hợp lệ', { video_id }],
    ['Tên hiệu ứng dài quá 60 ký tự', { ...follow, name: 'x'.repeat(61) }],
    [NAME_TAKEN, { ...follow, name: ' ĐÈN ' }],
    ['Hành động không hợp lệ', { ...follow, hanh_dong: 'abc' }],
    ['video_id không hợp lệ', { event_type: 'follow', video_id: { id: 1 } }],
    ['video_id không hợp lệ', { event_type: 'follow', video_id: `0x${video_id}` }],
    ['Yêu cầu không hợp lệ', { ...follow, name: { toString: 1 } }],
    ['Chưa chọn cảnh OBS để chuyển sang', { ...scene, obs_canh: ' ' }],
    ['Thời lượng phải từ 0 đến 600 giây', { ...scene, obs_giay: 600.1 }],
    ['Chưa chọn file âm thanh trong thư viện', { ...sound, sound_id: 0 }],
    ['Điểm bắt đầu phát không hợp lệ', { ...sound, am_tu_ms: -1 }],
    [
      'Điểm kết thúc phải sau điểm bắt đầu (để trống = phát tới hết file)',
      { ...sound, am_tu_ms: 5, am_den_ms: 5 },
    ],
    ['Cần nhập ngưỡng số like (số nguyên dương)', { ...follow, event_type: 'like', event_value: '2.5' }],
    [
      'Khoảng giá trị không hợp lệ — điểm cuối phải lớn hơn hoặc bằng điểm đầu',
      { ...follow, event_type: 'gift_range', event_value: '10-5' },
    ],
    ['Âm lượng phải từ 0 đến 100', { ...follow, volume: 101 }],
    ['repeat_combo phải là 0 hoặc 1', { ...follow, repeat_combo: '1' }],
    ['Chọn "Theo user" thì phải nhập ít nhất một @ID TikTok', { ...follow, nguoi_choi: 'user: ,;' }],
    ['Người chơi không hợp lệ', { ...follow, nguoi_choi: 'Tim-Doi' }],
    ['Overlay không hợp lệ', { ...follow, channel_id: 999 }],
    ['Luật tự động phải phát trên overlay hiệu ứng', { ...scene, channel_id: deckChannel }],
  ];
  for (const [error, body] of refused) {
    test(error, async () => {
      // This rule is what ' ĐÈN ' collides with once blanks and case are ignored. It also makes
      // the final count 1 if the refused body was not saved.
      triggerRules.create({ ...follow, name: 'Đèn' });
      assert.deepEqual(await create(body), { status: 400, data: { error } });
      assert.equal(triggerRules.list().length, 1);
    });
  }

  test('a like threshold sent as a number reads back as its text', async () => {
    const { status, data } = await create({ ...follow, event_type: 'like', event_value: 100 });
    assert.deepEqual([status, data.event_value], [201, '100']);
  });

  test('values at the limits, and a typed list of users', async () => {
    const { data } = await create({
      ...scene,
      obs_giay: 2.5,
      name: 'x'.repeat(60),
      volume: '70',
      repeat_combo: true,
      nguoi_choi: 'user: @An, an;@BINH',
    });
    const { obs_giay, volume, repeat_combo, nguoi_choi } = data;
    assert.deepEqual([obs_giay, volume, repeat_combo, nguoi_choi], [2.5, 70, 1, 'user:an,binh']);
  });
});

describe('a stored rule', () => {
  test('keeps its own name on an edit, which leaves what is on air alone', async () => {
    const { id } = triggerRules.create({ ...follow, name: 'Đèn' });
    // The new name differs from the stored one in case alone; the check for taken names must leave
    // out the rule being edited.
    const edited = await call(`PUT /api/triggers/${id}`, { ...follow, name: 'đèn', volume: 5 });
    assert.deepEqual([edited.status, edited.data.name, edited.data.volume], [200, 'đèn', 5]);
    assert.equal((await call('PUT /api/triggers/999', follow)).status, 404);
    assert.deepEqual(cut, []);
  });

  test('loses its effects when it is switched off or deleted', async () => {
    const { id } = triggerRules.create(follow);
    const turn = (enabled: unknown) => call(`PATCH /api/triggers/${id}/enabled`, { enabled });
    // The text 'false' is truthy in JavaScript, so anything but a real boolean is refused instead
    // of switching the rule on.
    assert.equal((await turn('false')).status, 400);
    assert.equal((await turn(true)).data.enabled, 1);
    // Switching on cuts nothing. The splice reads the list and empties it for the next step.
    assert.deepEqual(cut.splice(0), []);
    assert.equal((await turn(false)).data.enabled, 0);
    assert.deepEqual(cut.splice(0), [id]);
    // Deleting a rule that is already gone also answers ok, but the engine is told once, as the
    // single id below shows.
    for (let i = 0; i < 2; i++) {
      assert.deepEqual(await call(`DELETE /api/triggers/${id}`), { status: 200, data: { ok: true } });
    }
    assert.deepEqual(cut.splice(0), [id]);
  });
});
