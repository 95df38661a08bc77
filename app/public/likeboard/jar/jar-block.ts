/*
 * Joins the server's messages and the layout settings to the bead physics, the canvas, the staged
 * turns and the notices. Settings are stored and then applied by one redraw, which decides whether
 * the jar is shown and which outline it has. Messages change the world or fill the queues and then
 * ask for a display frame. Each frame locates the jar, advances the turn, moves and paints the
 * beads, and asks for another only while beads move or a turn is pending, so a resting jar costs
 * no frames.
 */
import { systemClock } from '../../../common/clock.ts';
import { JAR_SIDE } from '../../../common/jar/geometry.ts';
import type { JarConfig, JarContents, JarDrop, JarGameTurn } from '../../../types/jar.ts';
import type { OverlayLayoutConfig } from '../../../types/layers.ts';
import type { SampleGift } from '../../../types/layers-preview.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, frameSize } from '../../shared/lib/dom.ts';
import { dropLeftOvers } from '../../shared/lib/left-overs.ts';
import { isPageShown } from '../../shared/lib/page-shown.ts';
import { isLiveAfter } from '../../shared/lib/reader-status.ts';
import type { JarBlock, OverlayPage } from '../host/blocks.ts';
import { TurnBeads, type TurnScript } from './game/beads-of-turn.ts';
import { GameStage } from './game/stage.ts';
import { noticeOf } from './game/texts.ts';
import { TurnQueue } from './game/turn-queue.ts';
import { JarWorld } from './physics/world.ts';
import { type JarFrame, type Point, toJar } from './shape/frame.ts';
import { type DrawnSkin, OUTLINES } from './shape/outlines.ts';
import { plan } from './shape/top-layout.ts';
import { drawTitle } from './title/title.ts';
import { DonorRow } from './view/donor-row.ts';
import { NoticeBar } from './view/notice-bar.ts';
import { NoticeQueue } from './view/notice-queue.ts';
import { JarPainter } from './view/painter.ts';
import { type Skin, Skins } from './view/skins.ts';

const TRIAL_GIFT: SampleGift = { anh: null, k: 1, ten: 'Hoa hồng' };
const TRIAL_GIVERS = [
  ['Fan Morvantine', 1],
  ['Only Morvantine', 5],
  ['Morvantine mãi đỉnh', 10],
] as const;
const TRIAL_GAP_MS = 700;

/** The gift jar on the overlay. The server decides what lies in it; the block only shows that. */
export class JarDisplay implements JarBlock {
  private readonly block = byId('khoi-hu');
  private readonly box = byId('hu-than');
  private readonly world = new JarWorld(Math.random);
  private readonly painter = new JarPainter(byId('hu-canvas'), () => this.repaint());
  readonly skins = new Skins(systemClock, () => this.draw());
  /**
   * Has to stand below the world, because fields are initialised in order and this one takes it at
   * once.
   */
  private readonly turnBeads = new TurnBeads(this.world, () => performance.now());
  private readonly turns = new TurnQueue(new GameStage(() => this.docKhung()));
  private readonly bar: NoticeBar;
  private readonly notices: NoticeQueue;
  private readonly donors: DonorRow;
  private readonly editing: boolean;
  private readonly socket: Channel;
  /**
   * Undefined until the first settings arrive; until then a redraw does nothing.
   */
  private cfg: JarConfig | undefined;
  private isSwitchedOn = false;
  private isLive = false;
  private isShown = false;
  /**
   * An undefined skin stands for the classic outline without a picture.
   */
  private drawn: { name: DrawnSkin; skin: Skin | undefined } = { name: 'classic', skin: undefined };
  private isFrameAsked = false;
  /**
   * The time of the previous frame in an unbroken chain, or 0 when the last frame asked for no
   * successor.
   */
  private lastFrameAt = 0;

  constructor({ socket, editing }: OverlayPage) {
    this.editing = editing;
    this.socket = socket;
    this.bar = new NoticeBar(editing);
    this.notices = new NoticeQueue(systemClock, this.bar);
    // Without a picture there is no plan for the row, hence the null.
    this.donors = new DonorRow(editing, rowHeight =>
      this.drawn.skin ? plan(this.world.geometry, this.drawn.name, rowHeight, this.cfg?.anhRieng) : null,
    );
    // dragging the block changes nothing but its style
    new MutationObserver(() => this.keepMoving()).observe(this.block, { attributeFilter: ['style'] });
    dropLeftOvers(socket, isDropped => {
      this.turns.drop(isDropped);
      this.notices.drop(isDropped);
    });
    socket.on('hu-qua', drop => this.nhanMon(drop));
    socket.on('hu-qua-du', contents => this.nhanDu(contents));
    socket.on('hu-tro-choi', turn => this.nhanTroChoi(turn));
    // Only a page that is not shown drops the listed turns; a shown one plays them itself. A turn
    // already playing goes on, since only waiting ones are dropped.
    socket.on(
      'effects-seen',
      ({ ids }) => isPageShown() || this.turns.drop(({ id = '' }) => ids.includes(id)),
    );
    socket.on('connection-status', ({ status }) => {
      this.isLive = isLiveAfter(status, this.isLive);
      this.draw();
    });
  }

  ve({ hu, khoi }: OverlayLayoutConfig): void {
    // Taken before the new rules are assigned, because the comparisons below need the old values.
    const { rules } = this.world;
    const isNewTint = hu.mau !== this.cfg?.mau;
    // A copy, because apTen writes a title into it and the caller's layout must not change with
    // it.
    this.cfg = { ...hu };
    this.isSwitchedOn = khoi.hu?.hien === true;
    this.world.rules = this.cfg;
    if (hu.skin === 'custom') this.skins.setCustom(hu.anhRieng);
    if (hu.coQua !== rules.coQua || hu.chenh !== rules.chenh) this.world.refill();
    // A jar at rest gets no frames, so a new tint would stay unpainted without waking the world.
    if (isNewTint || hu.tran !== rules.tran) this.world.wake();
    this.draw();
  }

  thu(samples: SampleGift[] = []): void {
    for (const [index, [nguoi, count]] of TRIAL_GIVERS.entries())
      setTimeout(() => {
        // With no samples the index is 0 and finds nothing, so the trial gift steps in.
        const { anh, k, ten } = samples[Math.floor(Math.random() * samples.length)] ?? TRIAL_GIFT;
        this.world.drop({ url: anh, k: Math.max(1, k) }, count);
        this.notices.thongBao({ nguoi, avatar: null, ten, anh, soLuong: count, hang: index + 1 });
        this.keepMoving();
      }, index * TRIAL_GAP_MS);
  }

  nhanDu({ vien, top, xuBiTrom }: JarContents): void {
    this.donors.veTop(top);
    this.turns.capNhatMatXu(xuBiTrom);
    if (vien.length === 0) this.turnBeads.emptyBag();
    this.world.refill(vien);
    this.keepMoving();
  }

  /**
   * Without a text it only redraws. The new title lasts until the next settings replace the copy.
   */
  apTen(text?: string): void {
    if (this.cfg && text !== undefined) this.cfg.tieuDe = text;
    this.draw();
  }

  skinVe(): DrawnSkin {
    return this.drawn.name;
  }

  soVien(): number {
    return this.world.vien.length;
  }

  /** Plays a turn on the stage alone: no bead moves unless its cues move one. */
  playTurn(turn: TurnScript): void {
    this.turns.dien(turn);
    this.keepMoving();
  }

  showStolenCoins(coins: number): void {
    this.turns.capNhatMatXu(coins);
  }

  /** In jar units; null while no claw is out. */
  clawTip(frame = this.docKhung()): Point | null {
    const { grip } = this.turns;
    // The grip is in screen pixels, so it needs the frame to become jar units. The frame loop
    // passes its own frame and spares a second measuring.
    return grip && frame ? toJar(frame, grip) : null;
  }

  private nhanMon(drop: JarDrop): void {
    this.donors.veTop(drop.top);
    // The donors' row is kept up to date even while hidden; beads and notices are not made up for
    // here.
    if (!this.isShown) return;
    this.world.drop({ url: drop.anh, k: drop.kimCuong }, drop.vien || 1);
    this.notices.thongBao(drop);
    this.askFrame();
  }

  private nhanTroChoi(turn: JarGameTurn): void {
    this.donors.veTop(turn.top);
    // Located first, because the beads of the turn are chosen against the scene. Null means that
    // the jar is not shown, and the turn is then settled at once without notice or play.
    const scene = this.locate();
    const staged = this.turnBeads.take(turn, scene);
    if (scene) {
      this.notices.thongBao(noticeOf(staged));
      // The message goes out when the run has started, so a turn dropped while waiting never
      // reports that it began.
      this.turns.dien({ ...staged, onBegin: () => void this.socket.emit('effect-begun', { id: turn.id }) });
    } else this.turns.skip(staged);
    this.keepMoving();
  }

  /** Comes several times a second, and must leave a resting jar at rest. */
  private draw(): void {
    const { cfg, block } = this;
    if (!cfg) return;
    // The switch rules over all. In the editor a jar that is switched on shows regardless;
    // elsewhere a hienKhi of 'live' also needs the live state.
    this.isShown = this.isSwitchedOn && (this.editing || cfg.hienKhi !== 'live' || this.isLive);
    block.hidden = !this.isShown;
    this.painter.show(this.isShown);
    block.dataset['mau'] = cfg.mau;
    this.bar.element.hidden = !cfg.thongBao;
    this.notices.configure(cfg.thongBao, cfg.thongBaoGiay);
    this.donors.turn(cfg.top);
    // Comes before the title, which is drawn for the skin chosen here.
    this.apHinh(cfg);
    drawTitle(byId('hu-ten'), this.drawn.name, cfg, this.editing);
    this.keepMoving();
  }

  /** Box, outline and picture switch together. */
  private apHinh(cfg: JarConfig): void {
    const skin = this.skins.ready(cfg.skin);
    // Compared by identity. This return keeps the frequent redraws from reshaping the world each
    // time.
    if (skin === this.drawn.skin) return;
    this.drawn = { name: skin ? cfg.skin : 'classic', skin };
    if (skin) this.block.dataset['skin'] = cfg.skin;
    else delete this.block.dataset['skin'];
    // The donors' plan reads the world's geometry, so the reshape must come before apTop.
    this.world.reshape(skin?.geometry ?? OUTLINES.classic);
    this.donors.apTop();
  }

  /** By the box's centre and the block's scale: a shaken box is turned, and so measures wider than it is. */
  private docKhung(): JarFrame | null {
    if (!this.isShown) return null;
    // offsetWidth ignores transforms, so a block 600 wide that appears 300 wide gives 0.5. A block
    // without layout gives 0 / 0, and NaN fails the test below.
    const s = this.block.getBoundingClientRect().width / this.block.offsetWidth;
    if (!(s > 0)) return null;
    const { x, y, width, height } = this.box.getBoundingClientRect();
    // Half the surplus goes to each side: a box at 100 that measures 320, around a jar of 300,
    // puts ox at 110.
    return { ox: x + (width - JAR_SIDE * s) / 2, oy: y + (height - this.world.geometry.h * s) / 2, s };
  }

  /** Tells the beads where the jar is; null while it is not shown. */
  private locate() {
    const frame = this.docKhung();
    if (frame) this.world.follow(frame, frameSize());
    return frame && this.world.scene;
  }

  private keepMoving(): void {
    // Locating comes first, so that the world knows the jar's present place before it is asked
    // about rest. A busy queue gets frames even with the jar hidden, so its turns still end and
    // settle.
    if ((this.locate() && !this.world.isAtRest) || this.turns.isBusy) this.askFrame();
  }

  private repaint(): void {
    // While hidden, waking the world leaves it unsettled, so that it gets a frame once the jar is
    // shown again.
    if (this.isShown) this.askFrame();
    else this.world.wake();
  }

  private askFrame(): void {
    // Many requests before the next display frame end in one callback.
    if (this.isFrameAsked) return;
    this.isFrameAsked = true;
    requestAnimationFrame(now => this.khung(now));
  }

  /** The claw moves before the beads, so that its loot does not trail it by a frame. */
  private khung(now: number): void {
    // The first frame after a pause counts 0 seconds, or the whole pause would reach the physics
    // as one step. Within a chain, 16 ms give 0.016.
    const seconds = this.lastFrameAt ? (now - this.lastFrameAt) / 1000 : 0;
    // Cleared before the work, so that keepMoving below can ask for the next frame.
    this.isFrameAsked = false;
    const scene = this.locate();
    this.turns.advance(now);
    if (scene && this.cfg) {
      this.world.advance(seconds, { now, clawTip: this.clawTip(scene.frame) });
      this.painter.paint(this.world.vien, scene, { image: this.drawn.skin?.image, tint: this.cfg.mau });
    }
    // the end of a turn also ends the shake, after which the jar stands elsewhere
    this.keepMoving();
    this.lastFrameAt = this.isFrameAsked ? now : 0;
  }
}
