// What the kit's scripts put on the page, by script. Any page may lack any of them; what keeps no state is
// imported from lib instead.

declare global {
  // hop-thoai
  /** A short notice in the corner that closes by itself. */
  var thongBao: typeof import('./lib/layers/toast.ts').thongBao | undefined;
  /** A yes-no question inside the page; `nguyHiem` for what deletes, overwrites or logs out. */
  var hoiDialog: typeof import('./lib/layers/question.ts').hoiDialog | undefined;

  // icon
  /** The markup of one icon of /shared/icons.svg: vzlIcon('copy', 'vzl-icon--sm'). */
  var vzlIcon: typeof import('./lib/icon-markup.ts').vzlIcon | undefined;
  /** Repaints a volume slider; call it after setting its value by script, which raises no input event. */
  var vzlVol: ((el?: HTMLInputElement | null) => void) | undefined;

  // hoat-anh
  /** Call it after inserting a block with an entry animation: in a hidden window it would stay transparent. */
  var chotHoatAnhVao: ((root?: Element | Document) => void) | undefined;

  // sidebar
  var openControlPanel: typeof import('./lib/switch-window.ts').openControlPanel | undefined;
  /** Repaints the cloud account in the rail; call it after every change of the account. */
  var veTaiKhoanMay: ((status: import('../../types/cloud.ts').CloudStatus) => void) | undefined;
  /** The rail's own connection. */
  var __navSocket: import('./lib/channel.ts').Channel | undefined;

  // tim-qua
  var VZLTimQua: typeof import('./tim-qua.ts').timQua | undefined;

  // kho-qua
  var KhoQua: typeof import('./kho-qua.ts').khoQua | undefined;

  // thumbs
  var Thumbs: typeof import('./thumbs.ts').thumbs | undefined;

  // khung-gop
  var VZLKhungGop: typeof import('./khung-gop.ts').khungGop | undefined;

  // sound-player
  /** Lets a page play the sounds that the server sends over this connection. */
  var taoBoPhatTieng: typeof import('./sound-player.ts').taoBoPhatTieng | undefined;

  // The inline script behind the loading screen
  /** Lifts the loading screen; call it once the page's first data is drawn. */
  var appReady: (() => void) | undefined;
}

export {};
