// Notices and questions drawn inside the page. The browser's own boxes freeze the window, and while the
// streamer is live they fall behind OBS, where nobody sees them.
import styles from './lib/dialog.css' with { type: 'text' };
import { addStyles } from './lib/dom.ts';
import { hoiDialog } from './lib/question.ts';
import { thongBao } from './lib/toast.ts';

addStyles('vzl-hop-thoai', styles);
globalThis.thongBao = thongBao;
globalThis.hoiDialog = hoiDialog;
