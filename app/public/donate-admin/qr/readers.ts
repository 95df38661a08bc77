// The QR decoder and the OCR engine. The app serves both, and the page loads each when it first needs it.
import type jsQR from 'jsqr';
import type { createWorker, Worker } from 'tesseract.js';
import { clamp } from '../../../common/numbers.ts';
import { el } from '../../shared/lib/dom.ts';
import { type Area, bandsAround, nameInText, stretchContrast } from './printed-name.ts';

const VENDOR = '/donate-admin/vendor';
const LONGER_SIDES = [1400, 2200];
const BAND_WIDTH = 1600;
const LSTM_ONLY = 1;
const OCR_LOAD_LIMIT_MS = 60_000;

const libraries = globalThis as unknown as {
  jsQR: typeof jsQR;
  Tesseract: { createWorker: typeof createWorker };
};

/** Keeps what was loaded; after a failure the next use tries again. */
function onFirstUse<Loaded>(failure: string, load: () => Promise<Loaded>): () => Promise<Loaded> {
  let loading: Promise<Loaded> | null = null;
  return () => {
    loading ??= load().catch(cause => {
      loading = null;
      throw new Error(failure, { cause });
    });
    return loading;
  };
}

const loadScript = (name: string) =>
  new Promise((onload, onerror) =>
    document.head.append(el('script', { src: `${VENDOR}/${name}`, onload, onerror })),
  );

const loadDecoder = onFirstUse('Chưa tải được bộ đọc QR. Hãy mở lại trang.', () => loadScript('jsqr.js'));

const loadOcr = onFirstUse('Chưa tải được bộ nhận chữ.', async () => {
  await loadScript('tesseract.min.js');
  // The engine tells of missing language data only through its handler, and of a missing core not at all.
  return new Promise<Worker>((resolve, reject) => {
    setTimeout(reject, OCR_LOAD_LIMIT_MS);
    const paths = { workerPath: `${VENDOR}/worker.min.js`, corePath: VENDOR, langPath: VENDOR };
    const options = { ...paths, workerBlobURL: false, cacheMethod: 'none', errorHandler: reject };
    libraries.Tesseract.createWorker('eng', LSTM_ONLY, options).then(resolve, reject);
  });
});

/** A part of the picture, scaled, on white. */
function drawPart(picture: ImageBitmap, part: Area, scale: number) {
  const width = Math.max(1, Math.round(part.width * scale));
  const height = Math.max(1, Math.round(part.height * scale));
  const context = el('canvas', { width, height }).getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, part.left, part.top, part.width, part.height, 0, 0, width, height);
  return { context, pixels: context.getImageData(0, 0, width, height) };
}

/** The code's text, and where it stands in the full-size picture. */
export async function findCode(picture: ImageBitmap): Promise<{ text: string; area: Area } | null> {
  await loadDecoder();
  const { width, height } = picture;
  for (const longerSide of LONGER_SIDES) {
    const scale = Math.min(1, longerSide / Math.max(width, height));
    const { pixels } = drawPart(picture, { left: 0, top: 0, width, height }, scale);
    const code = libraries.jsQR(pixels.data, pixels.width, pixels.height);
    if (!code) continue;
    const points = Object.values(code.location).filter(Boolean);
    const xs = points.map(({ x }) => x / scale);
    const ys = points.map(({ y }) => y / scale);
    const [left, top] = [Math.min(...xs), Math.min(...ys)];
    return {
      text: code.data,
      area: { left, top, width: Math.max(...xs) - left, height: Math.max(...ys) - top },
    };
  }
  return null;
}

/** Reads only the strips beside the code, enlarged: in the whole picture the letters are too small. */
export async function readPrintedName(
  picture: ImageBitmap,
  code: Area,
  accountNumber: string,
): Promise<string> {
  const ocr = await loadOcr();
  for (const band of bandsAround(code, picture)) {
    const { context, pixels } = drawPart(picture, band, clamp(BAND_WIDTH / band.width, 1, 3));
    stretchContrast(pixels.data);
    context.putImageData(pixels, 0, 0);
    const name = nameInText((await ocr.recognize(context.canvas)).data.text, accountNumber);
    if (name) return name;
  }
  return '';
}
