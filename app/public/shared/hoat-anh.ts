// App windows load hidden, and a hidden page does not advance its animations: blocks that fade in would stay
// at their first, transparent frame. This script finishes them.
import { chotHoatAnhVao, quetCaTrang } from './lib/entry-animations.ts';

globalThis.chotHoatAnhVao = chotHoatAnhVao;

document.addEventListener('visibilitychange', quetCaTrang);
window.addEventListener('load', quetCaTrang);
if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', quetCaTrang);
else quetCaTrang();
