// The switches of the whole show that the panel holds: master volume, pause and resume of the automatic effects.
import { clampWhole } from '../../../common/numbers.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { byId } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';

const SEND_AFTER_MS = 200;

export function masterVolume(): Announced<number> {
  const row = byId('am-tong');
  const slider = byId<HTMLInputElement>('am-tong-thanh');
  let isMoving = false;

  const paintMaster = (volume: number) => {
    const value = clampWhole(volume, 0, 100, 0);
    slider.valueAsNumber = value;
    vzlVol(slider);
    byId('am-tong-so').textContent = `${value}%`;
    byId('am-tong-icon').replaceChildren(iconNode(value === 0 ? 'mute' : 'volume', 'vzl-icon--sm'));
    row.classList.toggle('tat-tieng', value === 0);
  };
  const volume = new Announced<number>(value => {
    // An echo must not pull the slider back under the finger.
    if (!isMoving) paintMaster(value);
  });
  const sendSoon = afterPause(SEND_AFTER_MS, () => {
    isMoving = false;
    const body = { volume: slider.valueAsNumber };
    void callApi('/api/controls/master-volume', { body });
  });
  slider.oninput = () => {
    isMoving = true;
    volume.touch();
    paintMaster(slider.valueAsNumber);
    sendSoon();
  };
  paintMaster(slider.valueAsNumber);
  return volume;
}

export function pauseButtons(): Announced<boolean> {
  const [stop, run] = [byId('fx-dung'), byId('fx-chay')];
  /** As the server told it last. */
  let known: boolean | null = null;
  let presses = 0;

  const paintPaused = (paused: boolean | null) => {
    stop.classList.toggle('dang-dung', paused === true);
    run.classList.toggle('dang-chay', paused === false);
    stop.setAttribute('aria-pressed', String(paused === true));
    run.setAttribute('aria-pressed', String(paused === false));
  };
  const pause = new Announced<boolean>(paused => {
    known = paused;
    paintPaused(paused);
  });
  // Also sent when nothing changes: a browser source that has just loaded follows only a fresh command.
  const setPaused = async (paused: boolean) => {
    const press = ++presses;
    pause.touch();
    paintPaused(paused);
    const { ok } = await callApi('/api/controls/pause', { body: { paused } });
    if (!ok && press === presses) paintPaused(known);
  };
  stop.onclick = () => void setPaused(true);
  run.onclick = () => void setPaused(false);
  return pause;
}
