/*
 * Checks which addresses count as OBS pages, and that the spellings of one page lead to the same
 * name.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { chuanHoaDuong, laTrangObs } from '../../app/common/obs-pages.ts';

test('tells OBS pages from all others and gives each one name', () => {
  const pages = {
    '/morvantine/hieuung1.live': '/morvantine/hieuung1',
    '/morvantine/hieuung1/': '/morvantine/hieuung1',
    '/overlay.live': '/overlay',
    '/overlay/3': '/overlay/3',
    '/likeboard/index.html': '/likeboard',
    '/likeboard/': '/likeboard',
  };
  for (const [path, name] of Object.entries(pages)) {
    assert.equal(laTrangObs(path), true, path);
    assert.equal(chuanHoaDuong(path), name);
  }
  // Near misses: a bare folder, one level too many, a script beside a page, and a name that merely
  // begins like one.
  for (const path of [
    '/',
    '/admin/',
    '/morvantine/',
    '/overlay/1/2',
    '/likeboard/x.js',
    '/overlay-assets/a.js',
  ]) {
    assert.equal(laTrangObs(path), false, path);
  }
  // The name is shortened for other pages too.
  assert.equal(chuanHoaDuong('/index.html'), '/');
});
