// The rule editor's fields. Blocks with `data-hanh-dong` show only for the actions that they name.
import { FADE_MAX_MS } from '../../../common/numbers.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';

/**
 * Builds the whole rule form as one string, which the card writes into its section before it
 * starts the code that works on the fields. The ids tie the two together: fields.ts,
 * form-values.ts, player-fields.ts and listening.ts look elements up by them, so an id changes
 * here and there at once. Option values are data as well, because docLuat puts them into the saved
 * rule as they stand. The selects for sound, video and overlay and the block "rule-obs" are empty
 * here and get their content later.
 */
const title = () => `
  <h3 id="rule-tieu-de" class="card-title">Thêm luật mới</h3>
  <input type="hidden" id="rule-id">`;

/**
 * The values of "rule-nguoi-choi" are the keys of HINTS in player-fields.ts; a stored filter
 * without such a key is shown as "". The event types are likewise the keys of VALUE_FIELD, which
 * decides whether the single field, the range or neither is read. The two range fields are text
 * fields with a numeric keyboard on purpose: a number field gives an empty value for "12a", and
 * numberRefusal could then not quote what was typed. With 20 and 500 in them the rule stores
 * "20-500"; an empty upper field means no limit.
 */
const whoAndWhen = () => `
  <div class="form-grid">
    <label class="field"><span>Tên hiệu ứng</span>
      <input id="rule-name" class="input" maxlength="60" autocomplete="off" placeholder="Để trống thì tự đặt: hieuung1, hieuung2…">
      <small class="hint">Không trùng tên với luật khác.</small></label>
    <div class="field"><label class="label" for="rule-nguoi-choi">Người chơi</label>
      <select id="rule-nguoi-choi" class="input">
        <option value="">Tất cả người chơi</option>
        <option value="user">Theo user (@ID TikTok)</option>
        <option value="tim-doi">Người có tim đội</option>
        <option value="super-fan">Super Fan</option>
      </select>
      <textarea id="rule-nguoi-choi-id" class="input" rows="2" aria-label="@ID TikTok" spellcheck="false" placeholder="@nguoichoi1, @nguoichoi2 — cách nhau bằng dấu phẩy hoặc xuống dòng" hidden></textarea>
      <small id="rule-nguoi-choi-goi-y" class="hint">Chỉ người được chọn mới kích hoạt được luật. Nút Test luôn chạy.</small></div>
  </div>
  <div class="form-grid">
    <label class="field"><span>Loại sự kiện</span>
      <select id="rule-event-type" class="input">
        <option value="gift">Quà tặng</option>
        <option value="gift_range">Quà theo khoảng giá trị</option>
        <option value="follow">Follow</option>
        <option value="share">Chia sẻ (Share)</option>
        <option value="like">Đạt mốc Like</option>
        <option value="subscribe">Subscribe (Super Fan)</option>
      </select></label>
    <div id="rule-gia-tri" class="field">
      <label id="rule-gia-tri-nhan" class="label" for="rule-event-value"></label>
      <div id="rule-gia-tri-don" class="flex gap-2">
        <input id="rule-event-value" class="input" autocomplete="off">
        <button type="button" id="rule-kho-qua" class="btn flex-none">${vzlIcon('gift-catalog', 'vzl-icon--sm')} Kho quà</button></div>
      <div id="rule-gia-tri-khoang" class="flex items-center gap-2" hidden>
        <input id="rule-range-min" inputmode="numeric" autocomplete="off" class="input" placeholder="Từ" aria-label="Từ">
        <span aria-hidden="true">→</span>
        <input id="rule-range-max" inputmode="numeric" autocomplete="off" class="input" placeholder="Đến" aria-label="Đến">
        <i class="diamond flex-none"></i></div>
      <small id="rule-gia-tri-goi-y" class="hint" hidden>Tổng một lần tặng = giá quà × số lượng. Bỏ trống ô "Đến" = không giới hạn.</small></div>
  </div>`;

/**
 * Start and end are text fields because they also take "5,5" or "0:05", for which a number field
 * would give an empty value. An empty end means up to the end of the file, and the start begins at
 * 0. The fades are number fields in milliseconds; min and max guide their arrows but do not change
 * a number that is typed. The words on "rule-am-nghe" are written again by listening.ts, which
 * sets "Dừng" while the segment plays and "Nghe thử" afterwards, so both places must use the same
 * text.
 */
const soundFields = () => `
  <div class="grid gap-4" data-hanh-dong="am_thanh">
    <div class="field"><label class="label" for="rule-sound-id">File âm thanh sẽ phát</label>
      <div class="flex gap-2"><select id="rule-sound-id" class="input"></select>
        <button type="button" id="rule-am-tai-len" class="btn flex-none" title="Tải file âm thanh mới lên thư viện — chọn video (mp4, webm, mov) cũng được, chỉ lấy tiếng">Tải lên</button>
        <input type="file" id="rule-am-tep" accept="audio/*,.mp3,.wav,.ogg,.m4a,.aac,.mp4,.webm,.mov,.m4v" hidden></div></div>
    <div class="field"><p class="label">Đoạn muốn phát <span id="rule-am-do-dai"></span></p>
      <div id="rule-am-song" class="cat-song">
        <canvas></canvas>
        <i class="cat-mo cat-mo-trai"></i><i class="cat-mo cat-mo-phai"></i>
        <i class="cat-doan" title="Kéo để dời cả đoạn"></i>
        <i class="cat-tay cat-tay-dau" title="Kéo để chọn điểm bắt đầu"></i>
        <i class="cat-tay cat-tay-cuoi" title="Kéo để chọn điểm kết thúc"></i>
        <i class="cat-kim" hidden></i>
        <p id="rule-am-song-trang-thai" class="cat-trang-thai" role="status"></p>
      </div>
      <div class="cat-nhan"><span id="rule-am-nhan-dau">0:00.00</span><span id="rule-am-nhan-dai"></span><span id="rule-am-nhan-cuoi">—</span></div></div>
    <div class="flex flex-wrap items-end gap-3">
      <label class="field w-[92px]"><span>Từ giây</span><input id="rule-am-tu" class="input text-right" inputmode="decimal" autocomplete="off" value="0"></label>
      <label class="field w-[92px]"><span>đến giây</span><input id="rule-am-den" class="input text-right" inputmode="decimal" autocomplete="off" placeholder="hết file"></label>
      <button type="button" id="rule-am-nghe" class="btn min-w-[104px]" title="Nghe thử đúng đoạn này trên máy, có fade">Nghe thử</button>
      <label class="field w-[112px]"><span>Fade vào (ms)</span><input id="rule-am-fade-vao" type="number" min="0" max="${FADE_MAX_MS}" step="10" class="input text-right" value="100"></label>
      <label class="field w-[112px]"><span>Fade ra (ms)</span><input id="rule-am-fade-ra" type="number" min="0" max="${FADE_MAX_MS}" step="10" class="input text-right" value="100"></label></div>
    <p class="hint">Kéo hai vạch để chọn đoạn, kéo phần sáng để dời cả đoạn, hoặc quét chuột trên sóng để chọn đoạn mới. Ô "đến giây" để trống = phát tới hết file. Tiếng ra loa máy (giống Bàn âm thanh). Muốn phát lại theo combo thì chọn ở ô "Khi người xem lên combo".</p>
  </div>`;

/**
 * Each action value is a RuleAction and also a key of SECONDS_FIELDS and INSTEAD_OF_PICTURE, so a
 * new action needs an entry in both. `data-hanh-dong` may name several actions with spaces between
 * them, as the volume block does for "video am_thanh"; the combo field has none and belongs to no
 * single action. docLuat stores 1 for the combo value "1" and 0 for anything else. "rule-obs" must
 * have received "rule-obs-canh" and "rule-obs-giay" before a scene rule is read, since docLuat
 * looks both up for that action.
 */
const whatHappens = () => `
  <label class="field"><span>Hành động</span>
    <select id="rule-hanh-dong" class="input">
      <option value="video">Phát video lên overlay</option>
      <option value="obs_canh">Điều khiển OBS — Chuyển cảnh</option>
      <option value="am_thanh">Phát âm thanh (loa máy)</option>
    </select></label>
  ${soundFields()}
  <div class="form-grid" data-hanh-dong="video">
    <label class="field"><span>Video sẽ phát</span><select id="rule-video-id" class="input"></select></label>
    <label class="field"><span>Phát trên overlay hiệu ứng nào</span><select id="rule-channel-id" class="input"></select></label>
  </div>
  <div id="rule-obs" class="form-grid" data-hanh-dong="obs_canh"></div>
  <div class="form-grid">
    <label id="rule-combo" class="field"><span>Khi người xem lên combo</span>
      <select id="rule-repeat-combo" class="input">
        <option value="0">Không lặp — chỉ chạy 1 lần</option>
        <option value="1">Lặp lại theo số lượng combo</option>
      </select>
      <small id="rule-combo-goi-y" class="hint" title="Tặng 5 cái liền tay: không lặp thì hiệu ứng chạy 1 lần, lặp thì chạy 5 lần nối nhau."></small></label>
    <div class="field" data-hanh-dong="video am_thanh">
      <label class="label" for="rule-volume"><span id="rule-volume-nhan"></span> — <span id="rule-volume-so">100</span>%</label>
      <div class="flex min-h-[36px] items-center gap-2"><span id="rule-volume-icon"></span>
        <input type="range" id="rule-volume" class="vol-range" min="0" max="100" value="100"></div>
      <small class="hint">Âm lượng tổng nhân thêm lên mức này.</small></div>
  </div>`;

/**
 * Every button carries type="button" because a button in a form submits it by default, which would
 * reload the page. With no submit button and several text fields, Enter does not submit either, so
 * saving depends on a click handler on "rule-luu". `novalidate` keeps the browser's own messages
 * away. The form starts hidden and takes its accessible name from the heading that title() makes.
 */
export const formMarkup = () => `
  <form id="rule-form" class="panel rise grid gap-4" aria-labelledby="rule-tieu-de" novalidate hidden>
    ${title()}${whoAndWhen()}${whatHappens()}
    <div class="flex flex-wrap items-center justify-end gap-2">
      <p id="rule-loi" class="error-text mr-auto"></p>
      <button type="button" id="rule-huy" class="btn">Hủy</button>
      <button type="button" id="rule-luu" class="btn btn-primary">${vzlIcon('save', 'vzl-icon--sm')} Lưu luật</button></div>
  </form>`;
