// The game's switches, and whether it is ready to run.
import { TEMPLATES } from '../../../common/donations/themes.ts';
import type { TempleAdminState } from '../../../types/temple.ts';
import { copyText } from '../../shared/lib/copy-text.ts';
import { byId } from '../../shared/lib/dom.ts';
import { field, notice, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { setField } from '../../shared/lib/touched.ts';
import type { TempleState } from '../frame/temple-state.ts';

/**
 * Pairs of field id and state name. The same list drives saving and drawing, so a new switch needs
 * one entry here and its checkbox in the page. The const assertion keeps the names literal, which
 * lets them index the state.
 */
const SWITCHES = [
  ['bat-tro', 'batTro'],
  ['nghi-le', 'nghiLe'],
  ['xin-xam', 'xinXam'],
  ['den-hoa', 'denHoa'],
] as const;

/**
 * Matters just in the mode that also counts donations; with gifts alone, any theme will do.
 */
const lacksTheme = ({ cheDo, boDonate }: TempleAdminState) => cheDo === 'qua-donate' && boDonate !== 'chua';

/**
 * The first obstacle wins, so the order is the order in which they are reported: signed out with
 * the game off reads 'Cần đăng nhập'. Null means ready.
 */
function obstacleOf(state: TempleAdminState): string | null {
  if (!state.loggedIn) return 'Cần đăng nhập';
  if (!state.batTro) return 'Trò đang tắt';
  if (lacksTheme(state)) return 'Donate chưa dùng bộ Chùa';
  return state.loiGui || state.loiHoi ? 'Cần kiểm tra kết nối' : null;
}

function drawReadiness(state: TempleAdminState): void {
  const obstacle = obstacleOf(state);
  const sources = state.cheDo === 'qua-donate' ? 'quà + donate' : 'quà TikTok';
  setTextOf('readiness', obstacle ?? `● Đang ghi công đức · ${sources}`);
  byId('readiness').className = `badge ${obstacle ? 'badge-warn' : 'badge-ok'}`;
  // A theme missing from the templates shows its raw id, and an empty one a dash.
  const theme = TEMPLATES.find(({ id }) => id === state.boDonate)?.name ?? (state.boDonate || '—');
  // Independent of the badge: the theme warning shows even while the badge names an earlier
  // obstacle, such as the game being off.
  byId('canh-bo').hidden = !lacksTheme(state);
  setTextOf(
    'canh-bo-chu',
    `⚠ Trang Donate đang dùng bộ ${theme} — quà và donate chỉ ghi công đức khi Donate dùng bộ Chùa`,
  );
}

function drawMainSwitch({ batTro, cheDo }: TempleAdminState): void {
  const sources = cheDo === 'qua-donate' ? 'quà TikTok + donate' : 'quà TikTok';
  byId('bat-hop').classList.toggle('tat', !batTro);
  setTextOf('bat-chu', batTro ? 'Trò đang bật' : 'Trò đang tắt');
  setTextOf(
    'bat-phu',
    batTro ? `Ghi công đức từ ${sources} và hiện lớp phủ chùa` : 'Không ghi quà, lớp phủ chùa ẩn trên live',
  );
}

/**
 * Each control saves its own field alone. The handler below then redraws all of them from the
 * state, which therefore has the last word over what the page shows.
 */
export function startGame(temple: TempleState): void {
  for (const [id, name] of SWITCHES) field(id).onchange = () => temple.save({ [name]: field(id).checked });
  // The field holds text, while the state keeps a number.
  field('doc-tu').onchange = () => temple.save({ docTu: Number(field('doc-tu').value) });
  temple.onState(state => {
    for (const [id, name] of SWITCHES) field(id).checked = state[name];
    setField(field('doc-tu'), state.docTu);
    drawMainSwitch(state);
    drawReadiness(state);
  });
}

export function startObsAddress(): void {
  const address = field('obs-url');
  // Built from the origin this page was opened on, so host and port match it.
  address.value = `${location.origin}/morvantine/chua.live`;
  onPress('chep-url', async () => {
    // The field is passed along with the text, and on failure the notice relies on the address
    // being selected for Ctrl+C.
    const isCopied = await copyText(address.value, address);
    notice(isCopied ? 'Đã sao chép URL.' : 'URL đã được chọn. Nhấn Ctrl+C để sao chép.');
  });
}
