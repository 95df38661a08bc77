// The like board's look, goal and streak. The controls are drawn only from what the server tells.
import type { LikeBoardConfig, LikeBoardState } from '../../../types/likeboard.ts';
import { callApi } from '../../shared/lib/api.ts';
import { countField, readCount } from '../../shared/lib/counts.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { choice } from '../frame/controls.ts';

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

function amountRow(name: keyof typeof AMOUNTS): Draw {
  const [modeKey, amountKey] = [`${name}Mode`, `${name}Manual`] as const;
  const field = byId<HTMLInputElement>(`${name}-input`);
  const drawAmount = countField(field, likes => field.disabled || save({ [amountKey]: likes ?? 0 }));
  // By hand, one starts from the figure that the automatic mode had reached.
  const chooseMode = (mode: LikeBoardConfig[typeof modeKey]) => {
    const amount = mode === 'manual' && readCount(field.value);
    return save({ [modeKey]: mode, ...(amount && { [amountKey]: amount }) });
  };
  const drawMode = choice(`${name}-mode`, chooseMode, 'mode');
  return state => {
    const mode = state.config[modeKey];
    drawMode(mode);
    field.disabled = mode !== 'manual';
    drawAmount(field.disabled ? AMOUNTS[name].auto(state) : state.config[amountKey]);
    setText(byId(`${name}-hint`), AMOUNTS[name].hints(state)[mode]);
  };
}

export function startSettings(): Draw {
  const drawTheme = choice<LikeBoardConfig['theme']>('lb-themes', theme => save({ theme }), 'theme');
  const rows = [amountRow('goal'), amountRow('burst')];
  return state => {
    drawTheme(state.config.theme);
    for (const draw of rows) draw(state);
  };
}
