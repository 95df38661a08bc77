// The jar's section of the advanced-features page, over the real server and the stand-in cloud.
import assert from 'node:assert/strict';
import { after, afterEach, test } from 'node:test';
import { nextGiftSize, refusalToAdd, samplesOf } from '../../../app/public/likeboard-admin/jar/rules.ts';
import type { JarDesignRequest } from '../../../app/types/jar.ts';
import type { OverlayLayersState } from '../../../app/types/layers.ts';
import { STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { toast } from '../../support/browser.ts';
import { openCloudPages } from '../../support/cloud-pages.ts';
import { surely } from '../../support/requests.ts';
import { until } from '../../support/until.ts';

const pages = await openCloudPages();
const { service, server } = pages;
const call = surely(server.call);
after(() => pages.close());
afterEach(() => pages.tidy());

const stored = async () => (await call<OverlayLayersState>('GET /api/lop-phu')).config.hu;

/**
 * An active skin shows that the state has been drawn, so tests do not press controls that are
 * still waiting for it.
 */
async function open() {
  const page = await pages.open('/likeboard-admin/#hu');
  await page.waitForSelector('#hu-skin .is-active');
  return { page, says: (text: string) => page.locator('#hu-ai-bao').getByText(text).waitFor() };
}

test('sizes walk one ladder, lists refuse repeats first, and samples span the catalogue', () => {
  // The step grows with the size: 0.1 up to 3, then 0.5 up to 10, then 1, and 30 is the top. At a
  // joint the direction decides: 3 goes up to 3.5 but down to 2.9. The bottom is 0.6.
  assert.deepEqual(
    [2.9, 3, 9.5, 10, 30].map(size => nextGiftSize(size, 1)),
    [3, 3.5, 10, 11, 30],
  );
  assert.deepEqual(
    [0.6, 3, 3.5, 10, 11].map(size => nextGiftSize(size, -1)),
    [0.6, 2.9, 3, 9.5, 10],
  );
  const gift = (ten: string) => ({ giftId: null, ten, anh: null, kimCuong: 1 });
  const full = Array.from({ length: 24 }, (_, index) => gift(`g${index}`));
  // The list is full in both cases. A gift that is already in it gets the message about the
  // repeat, since that reason is checked first.
  assert.deepEqual(
    ['g3', 'new'].map(name => refusalToAdd(full, gift(name))),
    ['Món quà này đã có trong danh sách', 'Tối đa 24 món quà mỗi phe'],
  );
  const rows = Array.from({ length: 25 }, (_, index) => ({
    name: '',
    diamond_count: 25 - index,
    image_url: '/a',
  }));
  // Twenty-five gifts come in with the dearest first; twelve go out with the cheapest first, every
  // second price from 1 to 23.
  assert.equal(
    samplesOf(rows)
      .map(({ k }) => k)
      .join(),
    '1,3,5,7,9,11,13,15,17,19,21,23',
  );
});

test('quick presses add up, and title, spread, skin and game lists are saved', async () => {
  const { page, says } = await open();
  await says('Chưa đăng nhập tài khoản đám mây.');
  // The three clicks happen in one go, with no time for an answer in between, so each must build
  // on the press before it. The size goes from 140 to 170 percent.
  await page.evaluate(`for (const _ of '123') document.getElementById('hu-co-them').click()`);
  assert.equal(await page.textContent('#hu-co-so'), '170%');
  await page.fill('#hu-ten-o', 'Hũ của Na');
  await page.fill('#hu-chenh', '1.5');
  await page.click('#hu-skin [data-skin=luxury]');
  await page.click('button[data-che-do=thu-cong]');
  // Clicking a gift takes it out of its list. That leaves three in this one and four in the other.
  await page.click('#hu-tc-ds-trom button >> nth=0');
  // The changes are saved one after another, so the whole set is polled until everything has
  // reached the server together.
  await until(async () => {
    const { coQua, tieuDe, chenh, skin, troChoi } = await stored();
    return (
      [coQua, tieuDe, chenh, skin, troChoi.trom.length, troChoi.cuu.length].join() ===
      '1.7,Hũ của Na,1.5,luxury,3,4'
    );
  });
  // The gift picker is replaced by one that chooses Swan at once, a gift the list holds already.
  // The closing null keeps the new function from being the result of the expression.
  await page.evaluate(`LopPhuAdmin.moKhoQua = ({ chonQua }) => chonQua({ giftId: '1', ten: 'Swan' }); null`);
  await page.click('#hu-tc-them-cuu');
  await toast(page, 'Món quà này đã có trong danh sách').waitFor();
});

test('a change that is shown in mid-press costs no click on a gift', async () => {
  const { page } = await open();
  await page.click('button[data-che-do=thu-cong]');
  const before = (await stored()).troChoi.cuu.length;
  await page.hover('#hu-tc-ds-cuu button >> nth=0');
  await page.mouse.down();
  await call('POST /api/lop-phu/config', { hu: { troChoi: { trom: [] } } });
  // The hint appears once the other list is drawn empty, so the change is surely on the page
  // before the button is released. Had the pressed gift been replaced, no click would follow.
  await page.waitForSelector('#hu-tc-ds-trom .hint');
  await page.mouse.up();
  await until(async () => (await stored()).troChoi.cuu.length === before - 1);
});

test('the counters follow a trial turn and the emptying', async () => {
  const { page } = await open();
  await page.click('.btn[data-tc-thu="trom:4"]');
  // The counter must have left zero before the server is asked; otherwise the numbers could be
  // read before the trial turn counted.
  await page.waitForSelector('#hu-tc-bi-trom:not(:text-is("0 món"))');
  const { soVien, biTrom } = await call<{ soVien: number; biTrom: number }>('GET /api/lop-phu/hu');
  await page.waitForSelector(`#hu-tc-bi-trom:text-is("${biTrom} món")`);
  await page.waitForSelector(`#hu-dem:text-is("${soVien} viên")`);
  await page.click('#hu-do');
  await page.click('.dialog button:text-is("Đổ hủ")');
  await page.waitForSelector('#hu-tc-khien:text-is("0 xu")');
});

test('a design goes from the form to the overlay, to the trash and back', async () => {
  await pages.signIn(STREAMER);
  const { page, says } = await open();
  const photo = (bytes: number) =>
    page.$eval(
      '#hu-ai-anh',
      (input: HTMLInputElement, length) => {
        // A file input takes a FileList and no plain array, and DataTransfer is the way to build
        // one in script. Setting it fires no event, so the change event is sent by hand.
        const chosen = new DataTransfer();
        chosen.items.add(new File([new Uint8Array(length)], 'me.png', { type: 'image/png' }));
        input.files = chosen.files;
        input.dispatchEvent(new Event('change'));
      },
      bytes,
    );
  await page.fill('#hu-ai-ten', ' Bé Na ');
  await page.click('[data-shape] >> text=Bát sen');
  // One byte above 6 MB is refused; the limit itself is 6 × 1024 × 1024 bytes.
  await photo(6 * 1024 * 1024 + 1);
  await says('Chọn PNG, JPG hoặc WebP tối đa 6 MB.');
  await photo(1024 * 1024); // in Base64, more than other routes take
  service.faults.add('POST /hu-qua-ai', { status: 429, body: { error: 'Hết lượt.' } });
  await page.click('#hu-ai-tao');
  await says('Hết lượt.');
  // This failure of the listing lasts until listAgain() is called. The order is accepted
  // meanwhile, so the page knows of it without finding it in the list, and the button has to stay
  // disabled.
  const listAgain = service.faults.add(
    'GET /hu-qua-ai',
    { status: 502, body: { error: 'Bận.' } },
    Number.POSITIVE_INFINITY,
  );
  await page.click('#hu-ai-tao');
  await says('Đã gửi. Hũ xong sẽ tự vào kho.');
  assert.equal(await page.locator('#hu-ai-tao').isDisabled(), true, 'an order that is not listed yet stands');
  listAgain();
  await says('Xong sẽ tự hiện trong kho bên dưới.');
  const [refused, taken] = service.seen('POST /hu-qua-ai').map(({ body }) => body as JarDesignRequest);
  // The repeated order carries the id of the refused one, so both requests can be recognised as
  // the same order. The name arrives without the spaces around it.
  assert.deepEqual([taken!.id, taken!.ten, taken!.nhanVat], [refused!.id, 'Bé Na', true]);

  service.jarDesigns.finish();
  await page.click('[data-ap]');
  await says('Đã áp dụng hũ.');
  // The element is awaited as attached and not as visible, because what counts is that the overlay
  // in the frame has taken the custom skin.
  await page.frameLocator('#lp-khung').locator('#khoi-hu[data-skin=custom]').waitFor({ state: 'attached' });

  await page.click('.is-active[data-jar-id]', { button: 'right' });
  await page.click('#hu-ai-context >> text=Xóa khỏi kho');
  await page.waitForSelector('[data-jar-id]', { state: 'detached' });
  await page.click('#hu-ai-hoan-tac');
  await page.waitForSelector('[data-jar-id] :text-is("Hũ riêng")');
  // Throwing away the applied design put the jar back to the 'cute' skin. Bringing the design back
  // returns it to the list but does not apply it again.
  assert.equal((await stored()).skin, 'cute');
});
