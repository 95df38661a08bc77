// The jar's page globals, used as another script on the overlay would use them.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { stateOf } from '../layers/layouts.ts';
import { openBoard, shownTexts, tell } from '../likeboard/board-page.ts';

/**
 * One page bench serves the whole file, and after() closes it, since an open server would keep the
 * test process alive.
 */
const bench = await openObsBench('shared', 'likeboard');
after(() => bench.close());

/**
 * The listener goes in as an init script because that runs ahead of the page's own scripts. Added
 * later, it could miss skins already announced.
 */
const { page } = await openBoard(bench, '', page =>
  page.addInitScript(`window.announced = [];
    addEventListener('vzl-jar-3d-ready', ({ detail }) => announced.push(detail.skin));`),
);
/**
 * The wrapping function lets a script use return, and keeps its constants out of the page's global
 * scope.
 */
const run = <Result>(script: string) => page.evaluate<Result>(`(() => { ${script} })()`);

test('each skin is announced and can then be drawn', async () => {
  await until(() => run('return announced.length === 5'));
  // The five announced skins draw and give true. 'custom' was never announced, so the sixth answer
  // is false.
  const drawn = await run(`const ctx = document.createElement('canvas').getContext('2d');
    return [...announced, 'custom'].map(skin => VZLJar3D.draw(ctx, { ox: 0, oy: 0, s: 1 }, skin));`);
  assert.deepEqual(drawn, [true, true, true, true, true, false]);
});

test('a preview jar merges its options, follows its width and gives the children back', async () => {
  const look = () =>
    run<string[]>(`const title = holder.querySelector('.jar-3d__title');
      return [holder.querySelector('img').src.split('/').pop(), title.firstChild.getAttribute('aria-label'),
        title.style.fontSize, title.dataset.customColor, holder.querySelector('.jar-3d__content').innerHTML];`);
  // The id makes the element reachable as the global holder, which the later scripts use.
  await run(`document.body.insertAdjacentHTML('beforeend', '<div id="holder" style="width: 440px"><i>quà</i></div>');
    VZLJar3D.update(holder, { skin: 'luxury', label: 'An', color: '#ABCDEF' });`);
  assert.deepEqual(await look(), ['jar-luxury.png', 'An', '54px', 'true', '<i>quà</i>']);
  // This update names no label, so 'An' in the result proves the merge. 'red' does not count as a
  // custom colour, and half the width, 220 for 440, halves the title from 54 to 27 pixels.
  await run(
    `VZLJar3D.update(holder, { skin: 'custom', color: 'red', font: 'none' }); holder.style.width = '220px';`,
  );
  await until(async () => (await look()).includes('27px'));
  assert.deepEqual(await look(), ['jar-cute.png', 'An', '27px', 'false', '<i>quà</i>']);
  const left = await run('VZLJar3D.destroy(holder); return [holder.className, holder.innerHTML]');
  assert.deepEqual(left, ['', '<i>quà</i>']);
});

test('a title of any theme becomes an SVG file at four times its box', async () => {
  // The label holds markup characters on purpose: unescaped, they would break the parsed document
  // or change its text. The expected 968 × 224 stands for a box of 242 × 56.
  const files = await run(`return VZLJarText3D.themes.map(skin => {
    const text = VZLJarText3D.serialize({ skin, label: '<An & Bo>' });
    const root = new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
    return [root.dataset.material, root.getAttribute('width'), root.getAttribute('height'), root.querySelector('text').textContent];
  });`);
  const themes = ['halloween', 'cute', 'luxury', 'mystical', 'minimal'];
  assert.deepEqual(
    files,
    themes.map(theme => [theme, '968', '224', '<An & Bo>']),
  );
});

test('the stage plays a bare turn, gives its cues and leaves the badge as it was', async () => {
  const state = stateOf([]);
  for (const id of ['hu', 'tramgap']) state.config.khoi[id]!.hien = true;
  await tell(page, 'lop-phu', state);
  await run(`window.cues = [];
    HuTroChoi.capNhatMatXu(1208);
    HuTroChoi.dien({ gap: { lx: 200, ly: 300 }, khiKep: () => cues.push('closed'),
      khiVao: () => cues.push('home'), boQua: () => cues.push('dropped') });`);
  // After 100 ms the turn is under way, so dauGap() has a position; once the turn is over it gives
  // null.
  await page.clock.runFor(100);
  assert.ok(await run('return Number.isFinite(HuTroChoi.dauGap().lx)'));
  await page.clock.fastForward(20_000);
  assert.deepEqual(await run('return [cues, HuTroChoi.dauGap()]'), [['closed', 'home'], null]);
  assert.deepEqual(await shownTexts(page, '#hu-khien-so'), ['1.208']);
});
