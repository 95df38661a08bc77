// Notices and questions drawn inside the page. The browser's own boxes freeze the window, and while the
// streamer is live they fall behind OBS, where nobody sees them.
import { addDialogStyles } from './lib/dialog-styles.ts';
import { hoiDialog } from './lib/question.ts';
import { thongBao } from './lib/toast.ts';

addDialogStyles();
globalThis.thongBao = thongBao;
globalThis.hoiDialog = hoiDialog;
