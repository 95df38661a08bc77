// The streamer's settings. A patch is taken field by field in this order; the first bad field ends it, and those
// before it stay.
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { BOX_KEYS, lamSachAm, lamSachCoHu, lamSachKhung } from '../../common/temple/layout.ts';
import { CHE_DO, DOC_TU } from '../../common/temple/tables.ts';
import { changeOn, UserError } from '../core/http.ts';
import { patchKarma } from './karma.ts';
import { emptySession, lamSachLoiHua } from './local-state.ts';
import type { MeritQueue } from './merit-queue.ts';
import { isUpload, PICTURE_SOURCES } from './picture.ts';
import type { Season } from './season.ts';
import type { Temple } from './temple-parts.ts';
import { chu } from './text.ts';
import type { Top50 } from './top50.ts';

type Controlled = Temple & { season: Season; top50: Top50; merit: MeritQueue };
type Check<Value> = (value: unknown) => value is Value;

const isSwitch: Check<boolean> = value => typeof value === 'boolean';
const isUploadOrNone: Check<string | null> = value => value === null || isUpload(value);
/**
 * `includes` compares strictly, so a number sent as text is refused where the table holds numbers.
 */
const oneOf =
  <Value>(allowed: readonly Value[]): Check<Value> =>
  (value): value is Value =>
    allowed.includes(value as Value);

export function applyControls({ local, clock, season, top50, merit }: Controlled, patch: Fields): void {
  function take<Value>(
    field: string,
    isValid: Check<Value>,
    refusal: string,
    apply: (value: Value) => unknown,
  ) {
    const value = patch[field];
    // Absent and null differ: an absent field leaves its setting alone, while null goes on to the
    // check. `anhRieng` accepts null, which removes the picture.
    if (value === undefined) return;
    if (!isValid(value)) throw new UserError(400, refusal);
    apply(value);
  }

  take('cheDo', oneOf(CHE_DO), 'Chế độ chơi không hợp lệ.', cheDo => {
    local.cheDo = cheDo;
    season.assumeMode(cheDo);
    // Gifts held back after a 409 may go out on the next run instead of waiting out the pause.
    // This happens even when the patch repeats the current mode.
    merit.liftHold();
  });
  take('docTu', oneOf(DOC_TU), 'Ngưỡng đọc quà không hợp lệ.', coins => (local.docTu = coins));
  take('nghiLe', isSwitch, 'Lựa chọn nghi lễ không hợp lệ.', isOn => (local.nghiLe = isOn));
  take('anhRieng', isUploadOrNone, 'Ảnh không hợp lệ hoặc quá lớn (tối đa ~180 KB).', picture => {
    local.anhRieng = picture;
    // A new picture also becomes the source in use, unless the patch names a source itself; that
    // one is applied just below. Removing the picture leaves the source as it was.
    if (picture && patch['anhNguon'] === undefined) local.anhNguon = 'rieng';
  });
  take('anhNguon', oneOf(PICTURE_SOURCES), 'Nguồn ảnh không hợp lệ.', source => (local.anhNguon = source));
  if (patch['tenChua'] !== undefined) season.assumeName(chu(patch['tenChua'], 40));
  take('nghiep', isFields, 'Thiết lập Tạo Nghiệp không hợp lệ.', karma => {
    local.nghiep = patchKarma(local.nghiep, changeOn(local.nghiep, karma));
  });
  take('loiHua', Array.isArray, 'Lời hứa không hợp lệ.', texts => {
    // Promises go by position: null at index 2 keeps the current promise of stage 2. Stages beyond
    // the end of the list do not keep theirs, so a caller must send a full-length list.
    local.loiHua = lamSachLoiHua(texts.map((text, stage) => (text === null ? local.loiHua[stage] : text)));
  });
  if (patch['buoiMoi'] === true) local.buoi = emptySession(clock.now());
  for (const game of ['xinXam', 'denHoa'] as const)
    take(game, isSwitch, 'Lựa chọn trò chơi không hợp lệ.', isOn => (local[game] = isOn));
  take('coHieuUng', isFields, 'Cỡ hiệu ứng không hợp lệ.', sizes => {
    local.coHieuUng = lamSachCoHu({ ...local.coHieuUng, ...sizes });
  });
  take('amLuong', isFields, 'Âm lượng không hợp lệ.', volumes => {
    local.amLuong = lamSachAm({ ...local.amLuong, ...volumes });
  });
  take('batTro', isSwitch, 'Trạng thái trò không hợp lệ.', isOn => {
    local.batTro = isOn;
    // The switch is set first, so `makeDue` runs with the game already on.
    if (isOn) season.makeDue();
  });
  take('khung', isFields, 'Vị trí khung không hợp lệ.', boxes => {
    const before = local.khung;
    // Merged box by box, because spreading `boxes` over the layout would replace a whole box when
    // the patch holds one of its fields. Keys outside `BOX_KEYS` are dropped.
    const merged = BOX_KEYS.map(key => [key, { ...before[key], ...asFields(boxes[key]) }]);
    local.khung = lamSachKhung(Object.fromEntries(merged));
    // Needs the layout from before the change: only a board that goes from hidden to visible asks
    // for its ranking at once. The patch does not wait for the answer.
    if (before.top50.an && !local.khung.top50.an) void top50.hoiTop50({ ep: true });
  });
}
