import { addStyles } from '../dom.ts';
import styles from './dialog.css' with { type: 'text' };

/** Toasts and dialogs lie over the page also where the theme is missing. */
export const addLayerStyles = (): void => addStyles('vzl-hop-thoai', styles);
