// The like board's look, goal and streak. The controls are drawn only from what the server tells.
import { isTheme } from '../../../common/likeboard/themes.ts';
import type { LikeBoardConfig, LikeBoardState } from '../../../types/likeboard.ts';
import { callApi } from '../../shared/lib/api.ts';
import { countField, readCount } from '../../shared/lib/counts.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { markChosen } from '../frame/controls.ts';

type Draw = (state: LikeBoardState) => void;

interface Amount {
  /** What the server has worked out. */
  auto(state: LikeBoardState): number;
  hints(state: LikeBoardState): { auto: string; manual: string };
}

const AMOUNTS = {
  goal: {
    auto: ({ goal }) => goal,
    hints: ({ config }) => ({
      auto: 'Tính từ tốc độ phòng, nhắm khoảng 4 phút mỗi mốc.',
      manual: `Đạt xong sẽ tự nhân lên mốc kế tiếp (${formatNumber(2 * config.goalManual)} tim…).`,
    }),
  },
  burst: {
    auto: ({ cardBurst }) => cardBurst,
    hints: ({ likesPerMinute, cardBurst }) => ({
      auto: `Bằng tốc độ phòng chia 3 (${formatNumber(likesPerMinute)} tim/phút → ${formatNumber(cardBurst)}).`,
      manual: 'Ai tap liền mạch đủ số này sẽ được lên khung.',
    }),
  },
} satisfies Record<string, Amount>;

/** Only the change goes out: a whole config, sent before the last save has come back, would undo that one. */
async function save(change: Partial<LikeBoardConfig>): Promise<boolean> {
  const { ok } = await callApi('/api/likeboard/config', { body: change });
  if (!ok) thongBao('Không lưu được cấu hình', 'loi');
  return ok;
}

/** Buttons that each stand for the value of one data attribute. */
function choices(selector: string, key: string, choose: (value: string) => unknown) {
  const buttons = byId('muc-likeboard').querySelectorAll<HTMLElement>(selector);
  for (const button of buttons) button.onclick = () => choose(button.dataset[key]!);
  return (chosen: string) => {
    for (const button of buttons) markChosen(button, button.dataset[key] === chosen);
  };
}

function amountRow(name: keyof typeof AMOUNTS): Draw {
  const [modeKey, amountKey] = [`${name}Mode`, `${name}Manual`] as const;
  const field = byId<HTMLInputElement>(`${name}-input`);
  const drawAmount = countField(field, likes => field.disabled || save({ [amountKey]: likes ?? 0 }));
  // By hand, one starts from the figure that the automatic mode had reached.
  const drawMode = choices(`.btn-mode[data-field="${name}"]`, 'mode', mode => {
    const amount = mode === 'manual' && readCount(field.value);
    return save({ [modeKey]: mode, ...(amount && { [amountKey]: amount }) });
  });
  return state => {
    const mode = state.config[modeKey];
    drawMode(mode);
    field.disabled = mode !== 'manual';
    drawAmount(field.disabled ? AMOUNTS[name].auto(state) : state.config[amountKey]);
    setText(byId(`${name}-hint`), AMOUNTS[name].hints(state)[mode]);
  };
}

export function startSettings(): Draw {
  const drawTheme = choices('.btn-theme', 'theme', theme => isTheme(theme) && save({ theme }));
  const rows = [amountRow('goal'), amountRow('burst')];
  return state => {
    drawTheme(state.config.theme);
    for (const draw of rows) draw(state);
  };
}
