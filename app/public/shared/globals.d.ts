// What the kit's scripts put on the page, by script. A page that may lack a script tests before it calls.

declare global {
  // hop-thoai
  /** A short notice in the corner that closes by itself. */
  var thongBao: typeof import('./lib/layers/toast.ts').thongBao;
  /** A yes-no question inside the page; `nguyHiem` for what deletes, overwrites or logs out. */
  var hoiDialog: typeof import('./lib/layers/question.ts').hoiDialog;

  // icon
  /** The markup of one icon of /shared/icons.svg: vzlIcon('copy', 'vzl-icon--sm'). */
  var vzlIcon: typeof import('./lib/icon-markup.ts').vzlIcon;
  /** Repaints a volume slider; call it after setting its value by script, which raises no input event. */
  var vzlVol: (el?: HTMLInputElement | null) => void;

  // hoat-anh
  /** Call it after inserting a block with an entry animation: in a hidden window it would stay transparent. */
  var chotHoatAnhVao: ((root?: Element | Document) => void) | undefined;

  // sidebar
  var openControlPanel: typeof import('./lib/switch-window.ts').openControlPanel;
  /** Repaints the cloud account in the rail; call it after every change of the account. */
  var veTaiKhoanMay: (status: import('../../types/cloud.ts').CloudStatus) => void;
  /** The rail's own connection. */
  var __navSocket: import('./lib/channel.ts').Channel | undefined;

  // tim-qua
  var VZLTimQua: typeof import('./tim-qua.ts').timQua;

  // kho-qua
  var KhoQua: typeof import('./kho-qua.ts').khoQua;

  // thumbs
  var Thumbs: typeof import('./thumbs.ts').thumbs;

  // khung-gop
  var VZLKhungGop: typeof import('./khung-gop.ts').khungGop;

  // sound-player
  /** Lets a page play the sounds that the server sends over this connection. */
  var taoBoPhatTieng: typeof import('./sound-player.ts').taoBoPhatTieng;

  // The inline script behind the loading screen
  /** Lifts the loading screen; call it once the page's first data is drawn. */
  var appReady: (() => void) | undefined;
}

export {};
