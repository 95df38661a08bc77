// The card "Luật kích hoạt (Event → Video)": the rule editor, the table of the rules, and their preview.
import type { Channel } from '../../shared/lib/channel.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { tellFailedPresses } from '../../shared/lib/media/unreadable-sound.ts';
import { formMarkup } from './form-markup.ts';
import { startOverlayStatus } from './overlay-status.ts';
import { previewMarkup, startPreview } from './preview.ts';
import { startRuleForm } from './rule-form.ts';
import { startRulesTable, tableMarkup } from './rules-table.ts';

// The card's functions, which the page puts under their names
export * from './overlay-status.ts';
export * from './player-fields.ts';
export * from './preview.ts';
export * from './rule-form.ts';
export * from './rule-words.ts';
export * from './rules-table.ts';
export * from './sound-action.ts';
export * from './volume-field.ts';

const WHO_WINS =
  'Quà 80 kim cương trúng cả 1–100 lẫn 50–500 thì hiệu ứng của 50–500 lên sóng, luật kia coi như chưa nổ. Nhiều luật cùng đứng ở mốc cao nhất thì bốc ngẫu nhiên một luật, nên cứ gán nhiều video cho một mốc để chúng thay phiên nhau. Mốc Like không theo lệ này: like vượt qua mấy mốc cùng lúc thì mốc nào cũng nổ.';

const markup = () => `
  <header class="card-head"><h2 class="flex items-center gap-2">${vzlIcon('trigger-rule')} Luật kích hoạt (Event → Video)</h2>
    <div class="card-tools"><button type="button" id="rule-them" class="btn btn-sm btn-primary">${vzlIcon('plus', 'vzl-icon--xs')} Thêm luật</button></div></header>
  <p class="hint mb-4" title="${WHO_WINS}">Một quà khớp nhiều luật: trên mỗi overlay chỉ luật có <b>mốc cao nhất</b> được chạy.</p>
  <div class="luat-cot"><div class="luat-chinh">${formMarkup()}${tableMarkup}</div>${previewMarkup()}</div>`;

/** The fields of a scene switch come from the OBS card, into "rule-obs". */
export function startRules(section: HTMLElement, channel: Channel): void {
  section.innerHTML = markup();
  startRuleForm();
  startRulesTable();
  startPreview(channel);
  tellFailedPresses(channel);
  startOverlayStatus(channel);
}
