/*
 * Checks what the level-up banner decides before anything is drawn. A raw turn is first read into
 * a rise, and from that rise come the texts, the particles and the notes of the fanfare. Most
 * expected values are small tables; sound is tested with simple classes put in place of the
 * browser's.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { fanfareOf, phatAmThangCap } from '../../../app/public/vao-phong/banner/fanfare.ts';
import { Particles } from '../../../app/public/vao-phong/banner/particles.ts';
import { bannerTexts, readRise } from '../../../app/public/vao-phong/banner/turn.ts';
import type { LevelUpBannerTurn } from '../../../app/types/room-entry-preview.ts';

const HEART = { x: 540, y: 900, width: 280 };

test('levels are read into a rise or a join', () => {
  // An exclamation mark stands for a breakthrough into a new tier. A missing, empty or too high
  // old level becomes the one below the new level, levels stop at 100, and an old level of 0 means
  // joining, whatever the new level says.
  const cases: [LevelUpBannerTurn, string][] = [
    [{}, '19>20 tier 3!'],
    [{ capMoi: 25, capCu: null }, '24>25 tier 3'],
    [{ capMoi: 25, capCu: '' }, '24>25 tier 3'],
    [{ capMoi: 250 }, '99>100 tier 6'],
    [{ capCu: 40, capMoi: 30 }, '29>30 tier 4!'],
    [{ capCu: 0, capMoi: 30 }, '0>1 tier 1!'],
    [{ capTimDoi: 1 }, '0>1 tier 1!'],
  ];
  for (const [turn, expected] of cases) {
    const { oldLevel, newLevel, newTier, dotPhaBac } = readRise(turn);
    assert.equal(`${oldLevel}>${newLevel} tier ${newTier}${dotPhaBac ? '!' : ''}`, expected);
  }
});

test('the banner words a breakthrough, a score and the host', () => {
  const cases: [LevelUpBannerTurn, string, string][] = [
    [{ capMoi: 15 }, 'tc-ruy-bang-tren', '✨ THĂNG CẤP TIM ĐỘI · BẬC 2 ✨'],
    [{ capMoi: 15 }, 'tc-mo-ta-diem', 'Chúc mừng đạt Cấp 15 Tim Đội!'],
    [{ capMoi: 20 }, 'tc-ruy-bang-tren', '👑 ĐỘT PHÁ BẬC 3 · HIỆP SĨ HỒNG NGỌC 👑'],
    [
      { capMoi: 20, diem: 5 },
      'tc-mo-ta-diem',
      'Tiến hoá huy hiệu: Chiến Binh Cánh Vàng ➔ Hiệp Sĩ Hồng Ngọc!',
    ],
    [{ capMoi: 25, diemTimDoi: 12450 }, 'tc-mo-ta-diem', 'Điểm thân mật Tim Đội: 12.450 điểm'],
    [{ ten: '  ' }, 'tc-ten-thanh-vien', 'Tovelin'],
    [{ ten: '🌸'.repeat(70) }, 'tc-ten-thanh-vien', '🌸'.repeat(50)],
    [{ giaNhap: true, tenDoi: 'TIM ĐỘI ABC' }, 'tc-gn-ten-chu', 'ABC'],
    [{ giaNhap: true, tenChuPhong: '@@idol' }, 'tc-bay-nhan-phai', '👑 idol'],
  ];
  for (const [turn, id, text] of cases) assert.equal(bannerTexts(turn, readRise(turn))[id], text);
});

test('particles are where they should be however few frames are drawn', () => {
  const seen = (frameMs: number) => {
    // The fixed 0.5 replaces chance, so that two runs can be compared.
    const particles = new Particles(readRise({ capMoi: 50 }), 1080, () => 0.5);
    for (let ms = 0; ms < 1400; ms += frameMs) particles.at(ms, HEART);
    return particles.at(1400, HEART);
  };
  const { charges, shards, fireworks } = seen(16);
  assert.deepEqual([charges.length, shards.length, fireworks.length], [0, 42, 2]);
  // Two frames before the last must give the same picture as 88 of them, so positions may depend
  // on time alone and not on the number of calls.
  assert.deepEqual(seen(700), seen(16));
});

test('the fanfare grows with the occasion', () => {
  // The sums list the groups of notes: 13 for an ordinary rise at level 15, 15 for levels 20 and
  // 45, and 19 for joining.
  const notes = [15, 20, 45, 1].map(capMoi => fanfareOf(readRise({ capMoi })).length);
  assert.deepEqual(notes, [7 + 5 + 1, 7 + 7 + 1, 7 + 7 + 1, 7 + 4 + 7 + 1]);
});

test('a fanfare that may not sound yet is dropped, not saved up for later', async () => {
  let isAllowed = false;
  let notes = 0;
  class AudioContext {
    state = 'suspended';
    currentTime = 0;
    // as in a browser, a refused start is never answered
    resume = () =>
      isAllowed ? Promise.resolve(Object.assign(this, { state: 'running' })) : new Promise(() => {});
  }
  class SoundNode {
    gain = { setValueAtTime() {}, exponentialRampToValueAtTime() {} };
    /**
     * Returning the next node allows connect calls to be chained, as in a browser.
     */
    connect = (next: unknown) => next;
    start = () => notes++;
    stop() {}
  }
  // The names must be in place before the first call, which looks them up as globals.
  Object.assign(globalThis, { AudioContext, OscillatorNode: SoundNode, GainNode: SoundNode });
  const rise = readRise({ capMoi: 15 });
  // The refused resume never settles, so this wait ends only if the player gives up on it by
  // itself.
  await phatAmThangCap(rise);
  isAllowed = true;
  await phatAmThangCap(rise);
  // Notes saved up from the refused call would double the count, 26 instead of 13.
  assert.equal(notes, fanfareOf(rise).length);
});
