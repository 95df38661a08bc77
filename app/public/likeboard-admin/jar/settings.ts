// The card "Tuỳ chỉnh hủ", and the tiles of the painted jars.
import { khoiMacDinh } from '../../../common/layers/blocks.ts';
import type { JarSkin } from '../../../types/jar.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';
import { boundField, choice, toggle } from '../frame/controls.ts';
import type { AdminPage } from '../frame/page.ts';
import { GIFT_SIZES, nextGiftSize } from './rules.ts';

/** Every save of the spread refills the jar on air. */
const SLIDER_PAUSE_MS = 120;

/**
 * Factors are stored and percentages shown: 0.6 reads 60%, and 1.25 reads 125%.
 */
const percent = (factor: number) => `${Math.round(factor * 100)}%`;

/**
 * Connects a range input to its label, whose id is the input's with -so added, and returns the
 * function that draws a saved value into it.
 */
function slider(id: string, save: (value: number) => unknown) {
  const input = byId<HTMLInputElement>(id);
  const drawLabel = () => {
    setText(byId(`${id}-so`), percent(input.valueAsNumber));
    vzlVol(input);
  };
  let moved = 0;
  // The save reads moved when it runs, so it sends the latest position, not the one that started
  // the pause.
  const saveSoon = afterPause(SLIDER_PAUSE_MS, () => save(moved));
  input.oninput = () => {
    moved = input.valueAsNumber;
    drawLabel();
    saveSoon();
  };
  return (value: number | undefined) => {
    // While the slider has the focus it keeps its own position, or a draw with an older saved
    // value would pull the handle back during a drag. An undefined value leaves the position alone
    // too, but the label is drawn in each case.
    if (value !== undefined && document.activeElement !== input) input.valueAsNumber = value;
    drawLabel();
  };
}

function giftSizeStepper(page: AdminPage) {
  const [less, more] = [byId<HTMLButtonElement>('hu-co-bot'), byId<HTMLButtonElement>('hu-co-them')];
  const press = (way: -1 | 1) => {
    // Steps from the saved size, not from the text on the card. From 3, a press up saves 3.5 and a
    // press down 2.9. Without a state nothing is saved.
    const size = page.layState()?.config.hu.coQua;
    return size && page.luu({ hu: { coQua: nextGiftSize(size, way) } });
  };
  less.onclick = () => press(-1);
  more.onclick = () => press(1);
  return (size: number) => {
    setText(byId('hu-co-so'), percent(size));
    less.disabled = size <= GIFT_SIZES.min;
    more.disabled = size >= GIFT_SIZES.max;
  };
}

/**
 * Writes back the defaults of both blocks except hien, so a block that is hidden stays hidden and
 * one that shows stays visible.
 */
function centreStations(page: AdminPage): void {
  const { hien: _stationShows, ...tramgap } = khoiMacDinh('tramgap');
  const { hien: _aircraftShows, ...maybay } = khoiMacDinh('maybay');
  void page.luu({ khoi: { tramgap, maybay } });
}

export function startJarSettings(page: AdminPage): void {
  const drawSkin = choice<JarSkin>('hu-skin', skin => page.luu({ hu: { skin } }), 'skin');
  const title = byId<HTMLInputElement>('hu-ten-o');
  // Enter leaves the field, except when it only confirms a word in an input method, as may happen
  // while typing Vietnamese.
  title.addEventListener(
    'keydown',
    ({ key, isComposing }) => key === 'Enter' && !isComposing && title.blur(),
  );
  const drawTitle = boundField(title, tieuDe => page.luu({ hu: { tieuDe } }));
  const drawSize = giftSizeStepper(page);
  const drawSpread = slider('hu-chenh', chenh => page.luu({ hu: { chenh } }));
  // The sizes of these two belong to the layer blocks, so they are saved under khoi and not with
  // the jar.
  const drawStation = slider('hu-co-tram', co => page.luu({ khoi: { tramgap: { co } } }));
  const drawAircraft = slider('hu-co-bay', co => page.luu({ khoi: { maybay: { co } } }));
  const drawTop = toggle('hu-top-bat', top => page.luu({ hu: { top } }));
  byId('hu-tc-ve-giua').onclick = () => centreStations(page);

  page.onDraw(({ config: { hu, khoi } }) => {
    drawSkin(hu.skin);
    // A custom jar has its name painted into the picture, so the title field is put away while one
    // is in use.
    byId('hu-ten-dong').hidden = hu.skin === 'custom';
    drawTitle(hu.tieuDe, 'hu');
    drawSize(hu.coQua);
    drawSpread(hu.chenh);
    drawTop(hu.top);
    // Either block may be missing from the state. Its slider then gets undefined and stays where
    // it is.
    drawStation(khoi.tramgap?.co);
    drawAircraft(khoi.maybay?.co);
  });
}
