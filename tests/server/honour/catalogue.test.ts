/*
 * Checks how folders on disk become entries of the frame catalogue. The helpers write a
 * `khung.json` below the test data root, the catalogue is read again, and the entries are compared
 * with what the folder holds. Built-in frames come first in the list and dropped folders after
 * them, an order the helper that picks an entry by index depends on.
 */
import assert from 'node:assert/strict';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { SHIPPED_FRAMES } from '../../../app/common/honour/shipped-frames.ts';
import { FRAMES_DIR, readCatalogue } from '../../../app/server/honour/catalogue.ts';
import type { FolderFrame } from '../../../app/types/honour.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { honourBench } from './bench.ts';

const BUILT_IN = ['hoang-gia-1', 'hoang-gia-2', 'hoang-gia-3'];
const LEAST = { anh: 'a.png', lo: { cx: 256, cy: 266, r: 145 } };

function drop(root: string, code: string, content: object | string): void {
  mkdirSync(join(root, code), { recursive: true });
  writeFileSync(
    join(root, code, 'khung.json'),
    typeof content === 'string' ? content : JSON.stringify(content),
  );
}

/**
 * Returns the entry of the one folder it writes; indexes 0 to 2 belong to the built-in frames.
 * Each call overwrites the same JSON, so an entry has to be read before the next call.
 */
function read(fields: object): FolderFrame {
  const root = join(dataRoot, 'one');
  drop(root, 'khung mới', { ...LEAST, ...fields });
  return readCatalogue(root)[3] as FolderFrame;
}

test('every shipped frame is listed as an animated one', () => {
  const animated = readCatalogue(FRAMES_DIR).filter(frame => frame.loai === 'v3');
  assert.deepEqual(animated.map(frame => frame.ma).sort(), Object.keys(SHIPPED_FRAMES).sort());
});

test('a dropped folder shows in the next state, and a broken one costs only itself', () => {
  const framesDir = join(dataRoot, 'dropped');
  const { honour } = honourBench({}, { framesDir });
  const codes = () => honour.getState().khung.map(frame => frame.ma);
  assert.deepEqual(codes(), BUILT_IN);
  // Cut-off JSON, JSON that is no object, a folder without `lo` and one without `anh`: none may be
  // listed, nor keep the good folder out.
  const broken = ['{', 'null', { anh: 'a.png' }, { lo: LEAST.lo }];
  for (const [index, content] of broken.entries()) drop(framesDir, `broken-${index}`, content);
  // A byte order mark in front of the text makes a plain JSON.parse throw, and the folder must be
  // listed all the same.
  drop(framesDir, 'from-notepad', `\uFEFF${JSON.stringify(LEAST)}`);
  assert.deepEqual(codes(), [...BUILT_IN, 'from-notepad']);
});

test('the kind follows from what the folder really has', () => {
  // Eleven layers, of which {} and null have no picture; eight of the nine good ones are kept.
  const layers = [{}, null, ...Array.from({ length: 9 }, (_, index) => ({ anh: `${index}.png` }))];
  // The declared `loai` needs content behind it. 'v3' without an svga becomes 'lop' if it has
  // layers and 'anh' if it has none, and an svga alone does not make a 'v3'.
  const files = [
    { loai: 'v3', svga: 'k.svga', lop: layers },
    { loai: 'v3', lop: layers },
    { loai: 'v3' },
    { svga: 'k.svga' },
  ];
  assert.deepEqual(
    files.map(read).map(({ loai, lop }) => `${loai} ${lop.length}`),
    ['v3 8', 'lop 8', 'anh 0', 'anh 0'],
  );
});

test('odd values take their defaults, and a file name stays inside its folder', () => {
  // Numbers in text are read, so '5' gives 5, but the text 'true' does not count as true and 'red'
  // is not accepted as a colour.
  const oTen = { x: '5', rong: 300, cao: 64, mau: '#FfF', vien: 'red', minFont: 0, haiDong: 'true' };
  // The slash in `anh` is encoded as %2F, so '../' stays inside one path segment and cannot lead
  // out of the folder.
  assert.deepEqual(
    read({ anh: '../a b.png', rong: 0, cao: '600', lo: { r: 'abc' }, mau: 'xanh', day: -1, oTen }),
    {
      ma: 'khung mới',
      ten: 'khung mới',
      loai: 'anh',
      anh: '/vinh-danh/khung/khung%20m%E1%BB%9Bi/..%2Fa%20b.png',
      svga: null,
      xemTruoc: null,
      lop: [],
      mau: null,
      day: null,
      rong: 512,
      cao: 600,
      lo: { cx: 0, cy: 0, r: 0 },
      oTen: {
        x: 5,
        y: 0,
        rong: 300,
        cao: 64,
        imageKey: 'name',
        mau: '#FfF',
        vien: null,
        minFont: null,
        haiDong: false,
      },
    },
  );
});
