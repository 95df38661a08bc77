// Libraries and fonts of others that pages load as files of their own. The app serves them itself, so that
// neither OBS nor a setup page needs the internet for them.
import { resolve } from 'node:path';

const PACKAGES = resolve(import.meta.dirname, '../node_modules');

const playfair = ['italic', 'normal'].flatMap(style =>
  ['vietnamese', 'latin-ext', 'latin'].map(subset => [
    `chua-overlay/font/playfair-${style}-${subset}.woff2`,
    `@fontsource-variable/playfair-display/files/playfair-display-${subset}-wght-${style}.woff2`,
  ]),
);

const beVietnam = ['vietnamese', 'latin-ext', 'latin'].map(subset => [
  `shared/font/be-vietnam-pro-${subset}-800.woff2`,
  `@fontsource/be-vietnam-pro/files/be-vietnam-pro-${subset}-800-normal.woff2`,
]);

const ocrCores = ['lstm', 'simd-lstm', 'relaxedsimd-lstm'].map(kind => [
  `donate-admin/vendor/tesseract-core-${kind}.wasm.js`,
  `tesseract.js-core/tesseract-core-${kind}.wasm.js`,
]);

/** Address among the pages → file of a package. */
const VENDOR: Record<string, string> = {
  'vao-phong/vendor/svga.min.js': 'svgaplayerweb/build/svga.min.js',
  'donate-admin/vendor/jsqr.js': 'jsqr/dist/jsQR.js',
  'donate-admin/vendor/tesseract.min.js': 'tesseract.js/dist/tesseract.min.js',
  'donate-admin/vendor/worker.min.js': 'tesseract.js/dist/worker.min.js',
  'donate-admin/vendor/eng.traineddata.gz': '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz',
  ...Object.fromEntries([...ocrCores, ...playfair, ...beVietnam]),
};

export const vendorFiles = (): [address: string, file: string][] =>
  Object.entries(VENDOR).map(([address, file]) => [address, resolve(PACKAGES, file)]);
