// "Idol thấy": the overlay as it lies on the live, with handles and sliders for the card and the ticker.
import type { DonateFrameMessages, DonateVolumes } from '../../../types/donations.ts';
import { byId } from '../../shared/lib/dom.ts';
import { type FrameLink, linkToFrame } from '../../shared/lib/frame-link.ts';
import {
  type Block,
  type Placement,
  thanksCard,
  topTicker,
} from '../../shared/lib/overlay-preview/overlay-blocks.ts';
import { OverlayLayer } from '../../shared/lib/overlay-preview/overlay-layer.ts';
import { StoredPlacement } from '../../shared/lib/overlay-preview/stored-placement.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { choiceRow, field, noticeFailure, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { percentSlider } from '../../shared/lib/setup-page/slider.ts';
import { startStage } from '../../shared/lib/setup-page/stage.ts';
import { isTouched } from '../../shared/lib/touched.ts';
import { fireTest } from './controls.ts';
import type { RelayState } from './relay-state.ts';

const VIEW_KEY = 'vzl-donate-view';
const SHAPE_KEY = 'vzl-donate-idol-ratio';

type Band = Placement & { enabled?: boolean };
type Drafts = Pick<DonateFrameMessages, 'vzl-bo-draft' | 'vzl-congduc-draft' | 'vzl-mau-loai'>;

/**
 * The advice on dragging is always added; only the first sentence depends on the ticker. Off wins
 * over the count, so 5 rows with the ticker off still read as switched off.
 */
function tickerHint(isOn: boolean, rows: number): string {
  const empty =
    'Chưa có ai donate: dải chạy dòng “Chưa có ai donate — hãy là người đầu tiên” (trên live cũng vậy).';
  const running = rows > 0 ? `Đang có ${rows} người trong Top 30 ngày.` : empty;
  return `${isOn ? running : 'Dải Top đang tắt.'} Kéo khung cảm ơn / dải Top để đặt chỗ; chấm đỏ ở góc đổi cỡ, mép phải của dải đổi độ rộng — tự lưu khi thả tay.`;
}

export class StreamerView {
  /**
   * The callback fits both layers to the stage. Neither exists until the view has been opened,
   * hence the optional calls.
   */
  private readonly host = startStage(SHAPE_KEY, () => {
    this.layer?.fit();
    this.temple?.fit();
  });
  /**
   * Both placements go through the same address and are told apart by their key.
   */
  private readonly card = new StoredPlacement<Placement>('/api/donate/controls', 'card');
  private readonly ticker = new StoredPlacement<Band>('/api/donate/controls', 'ticker');
  private readonly blocks = { card: thanksCard(this.card), ticker: topTicker(this.ticker) };
  /**
   * A press in the row calls showView, which marks the row itself, so switching from code and by
   * hand take the same path.
   */
  private readonly markView = choiceRow('view-modes', view => this.showView(view));
  /** What the frame is told again whenever it has loaded. */
  private readonly drafts: Drafts = {
    'vzl-bo-draft': { bo: null },
    'vzl-congduc-draft': { congDuc: null },
    'vzl-mau-loai': { loai: 'thanks' },
  };
  private readonly relay: RelayState;
  /** The frames are loaded when the view is first opened. */
  private layer: OverlayLayer | undefined;
  private temple: { fit(): void } | undefined;
  private link: FrameLink<never, Drafts> | undefined;

  constructor(relay: RelayState) {
    this.relay = relay;
    this.startPlacements();
    this.startVolume('giong');
    this.startVolume('chuong');
    choiceRow('sample-types', loai => this.draft('vzl-mau-loai', { loai }));
    // These events come from the design side through announce. They are kept in drafts even while
    // no frame exists.
    window.addEventListener('vzl-bo-doi', ({ detail }) => this.draft('vzl-bo-draft', detail));
    window.addEventListener('vzl-congduc-doi', ({ detail }) => this.draft('vzl-congduc-draft', detail));
    // The type is read at the press, so the test uses the sample chosen last, or "thanks" when
    // none was.
    onPress('test-sample', () => fireTest(relay, this.drafts['vzl-mau-loai'].loai));
    onPress('open-idol-view', () => {
      this.showView('idol');
      byId('preview-column').scrollIntoView({ behavior: 'smooth' });
    });
    // Anything but a remembered "idol" means the viewer's side. This comes last because it may
    // load the frames at once, which needs the blocks set up above.
    this.showView(recall(VIEW_KEY) === 'idol' ? 'idol' : 'viewer');
  }

  private showView(view: string): void {
    remember(VIEW_KEY, view);
    this.markView(view);
    byId('viewer-view').hidden = view === 'idol';
    byId('idol-view').hidden = view !== 'idol';
    // The layer doubles as the sign that the frames are loaded; coming back to the view uses them
    // again.
    if (view === 'idol' && !this.layer) this.loadFrames();
  }

  private loadFrames(): void {
    const page = '/donate-overlay/?preview=1&muted=1&mau=1';
    this.layer = new OverlayLayer(this.host, {
      page,
      beneath: true,
      blocks: Object.values(this.blocks),
      read: async () => true,
    });
    this.link = linkToFrame(this.layer.frame, { tag: 'type' });
    // Messages posted before the page has loaded could be lost, so each load sends all the drafts,
    // also after the frame reloads.
    this.layer.frame.addEventListener('load', () => {
      for (const name of Object.keys(this.drafts) as (keyof Drafts)[])
        this.link?.post(name, this.drafts[name]);
    });
    // The global may be absent; the view then works without the temple layer.
    this.temple = globalThis.VZLKhungGop?.lopChua(this.host);
  }

  /**
   * Stores first and posts second: without a link the value waits in drafts for the load event.
   */
  private draft<Name extends keyof Drafts>(name: Name, fields: Drafts[Name]): void {
    this.drafts[name] = fields;
    this.link?.post(name, fields);
  }

  /**
   * Lays the patch over the block's current values, so moving a scale slider keeps the position.
   * It does nothing while the setting has no value or the frames are not loaded.
   */
  private change(block: Block, patch: Partial<Band>): void {
    if (block.setting.value) this.layer?.tryOut(block, { ...block.get(), ...patch });
  }

  private startPlacements(): void {
    // Moving only tries a value out on the layer; letting go keeps it. The result is the function
    // that sets the slider from outside.
    const slider = (id: string, block: Block, patchOf: (percent: number) => Partial<Band>) =>
      percentSlider(id, {
        onMove: percent => this.change(block, patchOf(percent)),
        onRelease: () => this.layer?.keep(block),
      });
    const { card, ticker } = this.blocks;
    // Sliders count in percent and placements in fractions: 85 on the slider is a scale of 0.85,
    // and onChange multiplies by 100 on the way back. The ticker's width is passed on unchanged.
    const showCardScale = slider('card-scale', card, percent => ({ scale: percent / 100 }));
    const showTickerScale = slider('ticker-scale', ticker, percent => ({ scale: percent / 100 }));
    const showWidth = slider('ticker-width', ticker, width => ({ width }));
    const toggle = field('ticker-enabled');
    // A checkbox has no release, so the change is tried out and kept in one go.
    toggle.onchange = () => {
      this.change(ticker, { enabled: toggle.checked });
      void this.layer?.keep(ticker);
    };
    this.card.onChange = () => showCardScale(card.get().scale * 100);
    this.ticker.onChange = () => {
      // A placement without a width counts as 0, and one without enabled counts as switched on.
      const { scale, width = 0, enabled = true } = this.ticker.value!;
      showTickerScale(scale * 100);
      showWidth(width);
      toggle.checked = enabled;
      setTextOf('ticker-hint', tickerHint(enabled, this.relay.state?.top.length ?? 0));
    };
    // The takers are created when the state is asked for, not when it arrives, and the returned
    // function then hands them the answer to that very request.
    this.relay.onAsked(() => {
      const takers = [this.card.expectAnswer(), this.ticker.expectAnswer()];
      return state => {
        // While a slider has the focus or the view is touched the answer is dropped, so that
        // polling does not move a block under the user's hand.
        const isAtSlider = document.activeElement?.matches('#card-scale, #ticker-scale, #ticker-width');
        // Each taker gets a shallow copy of its own.
        if (!isAtSlider && !isTouched(byId('idol-view'))) for (const take of takers) take({ ...state });
      };
    });
  }

  /**
   * The name serves twice: "giong" makes the element id volume-giong and the key inside amLuong.
   * Nothing is sent while the slider moves, only on release.
   */
  private startVolume(name: keyof DonateVolumes): void {
    const id = `volume-${name}`;
    const show = percentSlider(id, {
      onRelease: percent =>
        this.relay.call('/controls', { amLuong: { [name]: percent } }).catch(noticeFailure),
    });
    // A touched slider keeps the user's value; otherwise it follows the relay.
    this.relay.onState(({ amLuong }) => isTouched(field(id)) || show(amLuong[name]));
  }
}
