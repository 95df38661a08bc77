// The streamer's hand on the relay: the switch, pause, skip and the test donation.
import { messageOf } from '../../../common/message-of.ts';
import type { DonateTestAnswer } from '../../../types/donations.ts';
import {
  button,
  field,
  notice,
  noticeFailure,
  onPress,
  setTextOf,
} from '../../shared/lib/setup-page/page.ts';
import { TYPE_LABELS } from './labels.ts';
import type { RelayState } from './relay-state.ts';

/**
 * The test button stays disabled this long after the answer or the failure, counted from the end
 * of the call and not from the press.
 */
const TEST_REST_MS = 1500;

function testReport({ thu, rendererReady, isOffAir }: DonateTestAnswer): string {
  const sentences = [
    `Đã bắn lượt thử “${TYPE_LABELS[thu.type] ?? 'Donate'}” lên OBS trong ${thu.giay} giây.`,
    !rendererReady &&
      'Chưa thấy nguồn donate.live nào đang mở trong OBS / LIVE Studio — thêm nguồn rồi bấm lại.',
    isOffAir &&
      'Nguồn donate.live đang mở, nhưng cảnh của nó chưa lên hình — chuyển sang cảnh đó rồi bấm lại.',
    !thu.daiBat && 'Dải Top đang tắt nên chỉ thấy hiệu ứng.',
  ];
  // Conditions that do not hold leave false in the list, and the filter drops it. With the source
  // open, on air and the ticker on, only the first sentence is left.
  return sentences.filter(Boolean).join(' ');
}

/** Without a type the samples take turns. */
export async function fireTest(relay: RelayState, loai?: string): Promise<void> {
  const tell = (text: string, isError: boolean) => {
    setTextOf('test-result', text);
    notice(text, isError);
  };
  button('test-obs').disabled = true;
  try {
    const answer = await relay.call<DonateTestAnswer>('/thu', { loai });
    // A test that nobody could see is shown as an error: the source is not open, or its scene is
    // off air. A ticker that is switched off is mentioned in the text but does not count as one.
    tell(testReport(answer), !answer.rendererReady || answer.isOffAir);
  } catch (error) {
    tell(messageOf(error) || 'Chưa thử được.', true);
  }
  setTimeout(() => button('test-obs').removeAttribute('disabled'), TEST_REST_MS);
}

function startSwitch(relay: RelayState): void {
  const toggle = field('donate-enabled');
  const paint = () => {
    // While a change is on its way the toggle is disabled, and a state that arrives then must not
    // overwrite the user's choice.
    if (!toggle.disabled) toggle.checked = relay.state?.enabled === true;
  };
  relay.onState(paint);
  toggle.onchange = async () => {
    toggle.disabled = true;
    await relay.call('/controls', { enabled: toggle.checked }).catch(noticeFailure);
    // Enabling comes before painting because paint skips a disabled toggle. After a failed call,
    // this puts the toggle back to what the relay last reported.
    toggle.disabled = false;
    paint();
  };
}

export function startControls(relay: RelayState): void {
  startSwitch(relay);
  // Sends the opposite of the last known state; before any state has arrived this asks for a
  // pause.
  onPress('pause', () => relay.call('/controls', { paused: !relay.state?.paused }));
  // The id names the donation that this page knows as active. The refresh follows a failed call as
  // well.
  onPress('skip', () => relay.call('/skip', { id: relay.state?.active?.id }).finally(() => relay.refresh()));
  onPress('test-obs', () => fireTest(relay));
}
