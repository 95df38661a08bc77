// Finding the account holder's name in what a banking app prints around its QR code.

export interface Area {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The strips above and below the code, as far as the picture has them. */
export function bandsAround(code: Area, picture: Pick<Area, 'width' | 'height'>): Area[] {
  const size = Math.max(code.width, code.height);
  const left = Math.max(0, code.left - 0.25 * size);
  const width = Math.min(1.5 * size, picture.width - left);
  const band = (top: number, height: number) => ({
    left,
    top,
    width,
    height: Math.min(height, picture.height - top),
  });
  const bands = [
    band(Math.max(0, code.top - 0.55 * size), 0.55 * size),
    band(code.top + code.height, 0.45 * size),
  ];
  return bands.filter(({ height }) => width >= 20 && height >= 10);
}

/** Makes RGBA pixels grey, the darkest black and the lightest white. */
export function stretchContrast(pixels: Uint8ClampedArray): void {
  const greyAt = (at: number) => 0.3 * pixels[at]! + 0.59 * pixels[at + 1]! + 0.11 * pixels[at + 2]!;
  let darkest = 255;
  let lightest = 0;
  for (let at = 0; at < pixels.length; at += 4) {
    darkest = Math.min(darkest, greyAt(at));
    lightest = Math.max(lightest, greyAt(at));
  }
  const range = Math.max(1, lightest - darkest);
  for (let at = 0; at < pixels.length; at += 4)
    pixels.fill(((greyAt(at) - darkest) / range) * 255, at, at + 3);
}

const CAPITAL_WORDS = /\b[A-Z]+(?:\s+[A-Z]+){1,5}\b/g;
const NOT_A_NAME = /VIETQR|NAPAS|BANK|SCAN|QUET/;

function nameInLine(line: string): string {
  const plain = line.normalize('NFD').replace(/\p{M}/gu, '').replace(/[đĐ]/g, 'D');
  const runs = (plain.match(CAPITAL_WORDS) ?? []).map(run => run.replace(/\s+/g, ' '));
  return runs
    .filter(run => run.length >= 5 && run.length <= 60 && /[A-Z]{3}/.test(run) && !NOT_A_NAME.test(run))
    .reduce((longest, run) => (run.length > longest.length ? run : longest), '');
}

/** The name stands next to the account number, where that is printed; empty when there is none. */
export function nameInText(text: string, accountNumber: string): string {
  const lines = text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);
  const at = lines.findIndex(line => line.replace(/\D/g, '').includes(accountNumber));
  const candidates = at < 0 ? lines : [-1, 1, -2, 2].map(step => lines[at + step] ?? '');
  return candidates.map(nameInLine).find(Boolean) ?? '';
}
