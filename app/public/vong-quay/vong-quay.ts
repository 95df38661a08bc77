// The lucky wheel as a browser source of its own. With "?chinh" it is a preview and always shown.
import { openChannel } from '../shared/lib/channel.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { WheelPlayer } from './player/player.ts';

const editing = new URLSearchParams(location.search).has('chinh');
document.documentElement.classList.toggle('che-do-chinh', editing);
if (!editing) keepAliveInObs();

Object.assign(
  globalThis,
  startBlocks({ VongQuayObs: () => new WheelPlayer({ socket: openChannel(), editing }) }),
);
