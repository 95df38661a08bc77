// Notices and questions drawn inside the page. The browser's own boxes freeze the window, and while the
// streamer is live they fall behind OBS, where nobody sees them; an OBS dock may swallow them.

import { addLayerStyles } from './lib/layers/layer-styles.ts';
import { hoiDialog } from './lib/layers/question.ts';
import { thongBao } from './lib/layers/toast.ts';

addLayerStyles();
globalThis.thongBao = thongBao;
globalThis.hoiDialog = hoiDialog;
