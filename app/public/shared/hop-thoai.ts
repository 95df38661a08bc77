// Notices and questions drawn inside the page. The browser's own boxes freeze the window, and while the
// streamer is live they fall behind OBS, where nobody sees them; an OBS dock may swallow them.

import { addStyles } from './lib/dom.ts';
import styles from './lib/layers/dialog.css' with { type: 'text' };
import { hoiDialog } from './lib/layers/question.ts';
import { thongBao } from './lib/layers/toast.ts';

addStyles('vzl-hop-thoai', styles);
globalThis.thongBao = thongBao;
globalThis.hoiDialog = hoiDialog;
