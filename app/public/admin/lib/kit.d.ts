declare global {
  var chotHoatAnhVao: ((root?: Element | Document) => void) | undefined;
  var appReady: (() => void) | undefined;
}

export {};
