// The banner's stage. It is fixed markup: whatever comes from viewers is written into it as text afterwards.
import { el } from '../../shared/lib/dom.ts';
import { comesBack } from '../../shared/lib/picture.ts';
import { lineOfLight, magicCircle } from './frame-drawing.ts';
import { ANH_DUNG_CHUNG, rankLayer } from './pictures.ts';

const { heartMe, gem, crown, laurelL, laurelR } = ANH_DUNG_CHUNG;

/**
 * For fixed artwork whose URL is known when the markup is written. The empty alt keeps it from
 * showing text while it is missing.
 */
const ornament = (className: string, url: string): string => `<img class="${className}" src="${url}" alt="">`;
/**
 * Has no src yet: ganAnh finds it by id and fills it for the turn. The id doubles as the class
 * unless another is given.
 */
const picture = (id: string, className = id): string => `<img id="${id}" class="${className}" alt="">`;
/**
 * A picture that moves in a box, with a brighter copy that fades in and out over it: a shadow or a brightness on what
 * moves, or one that changes, would be worked out anew in every frame.
 */
const flaring = (className: string, url: string): string =>
  `<i class="tc-hop ${className}">${ornament('tc-thuong', url)}${ornament('tc-loe', url)}</i>`;
const text = (id: string, className = id): string => `<span id="${id}" class="${className}"></span>`;

/**
 * Holds two copies of the portrait, the second a brighter one that lies over the first. They need
 * ids of their own, and content.ts must give both the same picture. Side becomes part of the ids,
 * so 'trai' and 'phai' have to match the names used there and in the effects.
 */
function flyer(side: string, set: number, ornaments: string): string {
  const portrait = (id: string, className: string) => `
    <div class="tc-bay-hinh ${className}">
      ${ornaments}${picture(id, 'tc-avt-bay-anh')}
      ${ornament('tc-bay-vong', rankLayer(set, 'ring'))}${ornament('tc-bay-de', rankLayer(set, 'crest'))}
    </div>`;
  return `<div class="tc-avt-bay ${side}">
    ${portrait(`tc-bay-anh-${side}`, 'tc-thuong')}${portrait(`tc-bay-loe-${side}`, 'tc-loe')}
    ${text(`tc-bay-nhan-${side}`, 'tc-bay-nhan')}
  </div>`;
}

/**
 * The effects measure tc-loi-tim to place the burst, the pillar and the particles, so that id must
 * stay on the element that marks the heart. The flyers are measured as well, for their trails.
 */
const topTier = (): string => `
  <div class="tc-dinh-tim">
    <i class="tc-hop tc-canh-3d trai">${ornament('tc-thuong', laurelL)}</i>
    <i class="tc-hop tc-canh-3d phai">${ornament('tc-thuong', laurelR)}</i>
    <i class="tc-hop tc-vuong-mien-dinh">${flaring('tc-nhun', crown)}</i>
    <div class="tc-man-hai-avt">
      <div class="tc-cau-to-hong"><i></i>${ornament('tc-cau-tim', heartMe)}</div>
      ${flyer('trai', 3, ornament('tc-bay-canh', laurelL))}
      ${flyer('phai', 1, ornament('tc-bay-canh', laurelR) + ornament('tc-bay-vuong-mien', crown))}
    </div>
    <div id="tc-loi-tim" class="tc-loi-tim">
      <i class="tc-song-xung-kich s1"></i><i class="tc-song-xung-kich s2"></i>
      <div class="tc-hop tc-tim"><div class="tc-hop tc-nhip">
        ${picture('tc-tim-am')}
        <img id="tc-anh-tim-chinh" class="tc-anh-tim-chinh" alt="Huy hiệu Tim Đội">
        ${picture('tc-tim-nong')}
      </div></div>
      <div class="tc-o-so-cap"><small>LV</small><b>${text('tc-so-cu')}${text('tc-so-moi')}</b></div>
    </div>
    ${text('tc-nhan-levelup')}
  </div>`;

/**
 * This body and the join's are both in the stage from the start; a turn rebuilds neither. What
 * tells the two modes apart is the stage's cheDo, which datNoiDung sets or removes.
 */
const levelUpBody = (): string => `
  <div class="tc-than-bang">
    <div class="tc-cum-avt">
      ${picture('tc-avt-anh')}${picture('tc-avt-vong')}${picture('tc-avt-de')}${picture('tc-avt-chu')}
    </div>
    <div class="tc-thong-tin">
      <div class="tc-dong">
        ${text('tc-ten-thanh-vien')}
        <span class="tc-chip tc-nhan-doi">${ornament('tc-tim-nho', heartMe)}${text('tc-ten-doi')}</span>
      </div>
      <div class="tc-dong">
        <span class="tc-chip tc-chip-cu">${picture('tc-icon-cu', 'tc-tim-nho')}${text('tc-chu-cap-cu')}</span>
        <span class="tc-mui-ten">➔</span>
        <span class="tc-chip tc-chip-moi">${picture('tc-icon-moi', 'tc-tim-nho')}${text('tc-chu-cap-moi')}</span>
        ${text('tc-danh-hieu-bac')}
      </div>
      <div class="tc-dong tc-tien-do">${text('tc-mo-ta-diem')}${text('tc-so-phan-tram')}</div>
      <div id="tc-thanh-ray" class="tc-thanh-ray"><i class="tc-thanh-day"></i>${ornament('tc-con-tro-tim', heartMe)}</div>
    </div>
  </div>`;

/**
 * The badge's level is fixed text here, unlike in the level-up body, where both levels are filled
 * in for each turn.
 */
const joinBody = (): string => `
  <div class="tc-than-gia-nhap">
    <div class="tc-dong">
      ${picture('tc-gn-avt')}${text('tc-gn-ten')}
      <span class="tc-chip tc-gn-huy-hieu">${ornament('tc-tim-nho', heartMe)}TIM ĐỘI CẤP 1</span>
    </div>
    <div class="tc-gn-khau-hieu">Đã trở thành thành viên đội của</div>
    <div class="tc-gn-khung-chu-phong">
      ${picture('tc-gn-avt-chu')}${ornament('tc-gn-vuong-mien', crown)}${text('tc-gn-ten-chu')}
      ${ornament('tc-gn-vuong-mien', crown)}
    </div>
  </div>`;

/** No broken-image mark reaches the stream, and a picture that failed while the app restarted comes later. */
async function askAgain(image: HTMLImageElement): Promise<void> {
  // Remembers which URL failed. The attribute may change while waiting, through a fallback or the
  // next turn, and then this attempt must not overwrite the newer picture.
  const url = image.getAttribute('src') ?? '';
  // Hidden until a load succeeds; the stage's load listener takes the style away again, for the
  // same picture or its replacement.
  image.style.visibility = 'hidden';
  if (await comesBack(url, () => image.getAttribute('src') === url)) image.src = url;
}

export function taoSanKhau(): HTMLElement {
  const stage = el('div', { id: 'tc-san-khau', className: 'tc-san-khau', hidden: true, data: { bac: '2' } });
  // Error and load events of images do not bubble, so one listener for the whole stage has to
  // catch them in the capture phase. It runs before the image's own onerror: that one may then set
  // a fallback, which makes the waiting attempt give up.
  stage.addEventListener('error', ({ target }) => askAgain(target as HTMLImageElement), true);
  stage.addEventListener(
    'load',
    ({ target }) => (target as HTMLElement).style.removeProperty('visibility'),
    true,
  );
  // The order is the stacking order of the document: the back canvas, the cluster, then the front
  // canvas. Everything inserted here comes from constants and the page's own drawings.
  stage.innerHTML = `
    <canvas id="tc-canvas-sau" class="tc-canvas-sau"></canvas>
    <div id="tc-cum-chinh" class="tc-cum-chinh">
      <i class="tc-hao-quang-nen"></i><i class="tc-tia-xoay"></i>${magicCircle()}
      ${topTier()}
      <div class="tc-bang-vinh-danh">
        <div id="tc-khung-svg" class="tc-khung-svg"></div>${lineOfLight()}${text('tc-ruy-bang-tren')}
        ${flaring('tc-ngoc-goc trai', gem)}${flaring('tc-ngoc-goc phai', gem)}
        ${levelUpBody()}${joinBody()}
        <i class="tc-vet-quet-bang"></i>
      </div>
    </div>
    <canvas id="tc-canvas-truoc" class="tc-canvas-truoc"></canvas>`;
  // The elements can be found by id only from this point on, so the stage must be attached before
  // any content is written.
  return document.body.appendChild(stage);
}
