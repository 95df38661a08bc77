import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { openBench, type PageBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';

const block = { x: 10, y: 50, scale: 1, an: false };
const ticker = { enabled: true, x: 50, y: 10, width: 60, scale: 1 };

let bench: PageBench;
let page: Page;
let temple = { dangChay: false, khung: { bang: block, tienDo: block, ho: block } };
let refusal: string | null = null;
/** What each save carried: the changed fields alone. */
let saved: Record<string, Partial<typeof block & { width: number }>>[] = [];

/** An overlay page that draws one block where its last draft puts it. */
const overlay = (
  id: string,
) => `<!doctype html><style>body{margin:0}#${id}{position:absolute;left:10%;top:50%;
  width:400px;height:200px;background:red}</style><div id="effect"><div id="${id}"></div></div>
  <script>drafts=[];addEventListener('message',({data})=>drafts.push(data))</script>`;

before(async () => {
  bench = await openBench('shared');
  const { app } = bench;
  app.get('/chua-overlay/', (_req, res) => void res.send(overlay('bang')));
  app.get('/donate-overlay/', (_req, res) => void res.send(overlay('ticker')));
  app.get('/api/chua', (_req, res) => void res.json(temple));
  app.get('/api/donate', (_req, res) => void res.json({ card: block, ticker }));
  app.post('/api/:feature/controls', (req, res) => {
    // The temple sends its blocks under `khung`, the donate page at the top level. Recording comes
    // before the refusal, so a rejected save can be inspected too.
    saved.push(req.body.khung ?? req.body);
    const bang = { ...temple.khung.bang, ...req.body.khung?.bang };
    if (refusal) res.status(400).json({ error: refusal });
    else res.json(req.body.khung ? { khung: { ...temple.khung, bang } } : { card: block, ticker });
  });
});
after(() => bench.close());
beforeEach(() => {
  saved = [];
  refusal = null;
});

/**
 * Loads a fresh page for each call and gathers reported errors in a global `errors` array that the
 * tests read back.
 */
async function openStage(kind: 'lopChua' | 'lopDonate'): Promise<void> {
  page = await bench.open(`<link rel="stylesheet" href="/shared/theme.css">
    <div class="stage" style="width:542px;height:962px"><div class="idol-clip"></div></div>
    <script src="/shared/khung-gop.js"></script><script>errors=[];
    VZLKhungGop.${kind}({stage:document.querySelector('.stage'),size:()=>[1080,1920],baoLoi:e=>errors.push(e)})</script>`);
}

async function drag(selector: string, x: number, y: number): Promise<void> {
  const box = await page.locator(selector).boundingBox();
  assert.ok(box);
  const [fromX, fromY] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.move(fromX, fromY);
  await page.mouse.down();
  // Several steps make the pointer send moves on the way, as a hand would, before the release.
  await page.mouse.move(fromX + x, fromY + y, { steps: 3 });
  await page.mouse.up();
}

/**
 * Frame 0 is the page itself, so index 1 is the overlay inside the stage.
 */
const drafts = () => page.frames()[1]!.evaluate<Record<string, unknown>[]>('drafts');

test('the temple layer shows while its game runs; a drag is drafted, saved within limits and withdrawn', async () => {
  await openStage('lopChua');
  const handle = page.getByLabel('Bảng công đức — kéo để di chuyển');
  await page.waitForResponse('**/api/chua');
  // The answer has arrived but may not be drawn yet; one animation frame gives the page time
  // before the handle is checked to be hidden.
  await page.evaluate(() => new Promise(requestAnimationFrame));
  assert.equal(await handle.isVisible(), false);
  // No reload follows: the page has to ask the API again by itself and then show the handle.
  temple = { ...temple, dangChay: true };
  await handle.waitFor({ timeout: 5000 });

  await drag('.idol-handle:visible', 54, 2000);
  // A draft whose `khung` is null withdraws the earlier ones. It comes after the save, so `saved`
  // can be read from here on.
  await until(async () => (await drafts()).at(-1)?.['khung'] === null);
  // 54 px are a tenth of the stage's inner width, so x goes from 10 to 20; 2000 px downwards stop
  // at the limit of 98.
  assert.deepEqual(saved.at(-1), { bang: { x: 20, y: 98 } });
  const [first] = await drafts();
  assert.equal(first?.['type'], 'vzl-chua-khung-draft');

  await handle.press('Shift+ArrowLeft');
  await until(() => saved.length === 2);
  // A step with Shift is 5, counted from the saved 20. The unchanged y is left out of the request.
  assert.deepEqual(saved.at(-1), { bang: { x: 15 } });

  refusal = 'Đăng nhập tài khoản VZL để dùng Chùa Công Đức.';
  await drag('.idol-handle:visible .card-scale', 20, 0);
  await until(async () => (await page.evaluate<string[]>('errors')).length > 0);
  assert.deepEqual(await page.evaluate('errors'), [refusal]);
  // The block is 400 wide in the overlay and about 200 px on the half-size stage, so 20 px more
  // make a scale of 1.1.
  assert.deepEqual(saved.at(-1), { bang: { scale: 1.1 } });
});

test('the ticker widens around its centre and grows downwards', async () => {
  await openStage('lopDonate');
  await page.getByLabel('Dải Top — kéo để di chuyển').waitFor();
  await drag('.ticker-resize', 100, 0);
  // The drag has three moves but must end in exactly one save; a save per move would step past
  // this count.
  await until(() => saved.length === 1);
  assert.ok(saved[0]?.['ticker']?.width !== 60);
  await drag('.idol-handle:visible .card-scale', 0, 13);
  await until(() => saved.length === 2);
  assert.equal(saved[1]?.['ticker']?.scale, 1.5);
});
