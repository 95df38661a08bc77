/*
 * Checks by numbers, with no canvas, how a name is fitted to its plate and how a frame is laid
 * around an avatar. The fake ruler gives widths that can be worked out by hand, and fitNameText
 * and planName measure with it. Drawing goes to a context that just notes the images it is given.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { fitNameText, type Ruler } from '../../../app/public/vinh-danh/ghep-khung/fit.ts';
import { drawLayersOnCanvas, frameLayout } from '../../../app/public/vinh-danh/ghep-khung/geometry.ts';
import { planName } from '../../../app/public/vinh-danh/ghep-khung/name-image.ts';

/** Every character is half the size wide and 0.8 of it high; "Ấ" makes a text twice the size high. */
const ruler: Ruler = {
  font: '',
  measureText(text) {
    // The size is read from the font, which is empty at first, so the code must set one in whole
    // pixels before it measures.
    const size = Number(/(\d+)px/.exec(this.font)![1]);
    const actualBoundingBoxAscent = size * (text.includes('Ấ') ? 2 : 0.8);
    return { width: ([...text].length * size) / 2, actualBoundingBoxAscent, actualBoundingBoxDescent: 0 };
  },
};

test('a name is shrunk to the smallest size, further only while too tall, and then shortened', () => {
  // Eight letters are 128 wide at 32 and 120 at 30. At 24 ten characters fill 120 of the 124, the
  // ellipsis included, and a space before it is dropped. In a width of 10 not even the ellipsis
  // fits, being 12 wide.
  const cases: [name: string, width: number, text: string, size: number][] = [
    ['   ', 124, '', 48],
    [' a   b ', 124, 'a b', 48],
    ['abcdefgh', 124, 'abcdefgh', 30],
    ['abcdefgh ijklm', 124, 'abcdefgh…', 24],
    ['abcdefgh🌸🌸🌸', 124, 'abcdefgh🌸…', 24],
    ['Ấn'.normalize('NFD'), 124, 'Ấn', 20],
    ['Ấbcdefghijklmn', 124, 'Ấbcdefghijk…', 20],
    ['abc', 10, '', 24],
  ];
  for (const [name, width, text, size] of cases) {
    const fit = fitNameText(ruler, name, width, 44);
    assert.deepEqual([fit.text, fit.fontSize], [text, size]);
  }
});

test('two lines are used only where allowed, needed and clearly larger', () => {
  const plate = {
    x: 0,
    y: 0,
    rong: 380,
    cao: 64,
    imageKey: 'name',
    mau: null,
    vien: null,
    minFont: 12,
    haiDong: true,
  };
  const long = 'Nguyen Thi Phuong Anh Dam Le Quyen';
  // Breaking the second name after Thi or after Phuong leaves a longest line of 17 characters
  // either way, and the earlier break wins. 34 letters without a space have no break.
  const cases: [name: string, change: object, lines: string[]][] = [
    [long, { rong: 280 }, ['Nguyen Thi Phuong', 'Anh Dam Le Quyen']],
    ['Nguyen Thi Phuong Anh Dam Le', { rong: 300 }, ['Nguyen Thi', 'Phuong Anh Dam Le']],
    [long, { haiDong: false }, [long]],
    [long, { cao: 55 }, [long]],
    ['Nguyen Thi Anh', {}, ['Nguyen Thi Anh']],
    ['x'.repeat(34), {}, ['x'.repeat(34)]],
    ['Nguyen Thi Phuong Anh Dam', {}, ['Nguyen Thi Phuong Anh Dam']],
  ];
  for (const [name, change, lines] of cases)
    assert.deepEqual(
      planName(ruler, name, { ...plate, ...change }).lines.map(line => line.text),
      lines,
    );
});

test('the frame lies with its hole on the avatar', () => {
  assert.deepEqual(frameLayout(302, 322, 420).frame, { left: 0, top: 0, width: 1024, height: 1024 });
  assert.deepEqual(frameLayout(0, 0, 210).name, {
    left: -35,
    top: 305,
    width: 280,
    height: 22,
    centerX: 105,
    centerY: 316,
  });
  assert.throws(() => frameLayout(0, 0, 0), RangeError);
  assert.throws(() => frameLayout(Number.NaN, 0, 1), RangeError);
});

test('layers are drawn from the bottom up to the first that is missing', () => {
  const drawn: unknown[] = [];
  const [ring, wing, base] = ['ring', 'wing', 'base'] as unknown as [ImageBitmap, ImageBitmap, ImageBitmap];
  const context = { drawImage: (image: unknown) => void drawn.push(image) };
  const images = { de: base, 'canh-trai': wing, vong: ring };
  // Layers are not checked beforehand: two are on the canvas when the missing one throws, and de,
  // though given, is not reached.
  assert.throws(() => drawLayersOnCanvas(context, images, 0, 0, 420), /Missing layer: canh-phai/);
  assert.deepEqual(drawn, ['ring', 'wing']);
});
