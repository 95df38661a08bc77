/** Decoding takes many times the file's size in memory; a larger file goes without its picture. */
const LARGEST_FILE = 12 * 1024 * 1024;

/**
 * The page stands still while it takes over decoded sound: almost two seconds for an hour at full rate. A short
 * file keeps its high tones, without which a chime would look silent.
 */
const SHORT_FILE = 1024 * 1024;
const FULL_RATE = 48_000;
const LOW_RATE = 8000;

/**
 * The samples of a sound file's first channel, or null when the file is too large or the page has no Web
 * Audio. Throws when the file cannot be fetched or decoded.
 */
export async function readSamples(url: string): Promise<Float32Array | null> {
  if (typeof OfflineAudioContext === 'undefined') return null;
  const response = await fetch(url);
  if (!response.ok) throw new Error(`${url}: ${response.status}`);
  if (Number(response.headers.get('content-length')) > LARGEST_FILE) {
    await response.body?.cancel();
    return null;
  }
  const file = await response.arrayBuffer();
  if (file.byteLength > LARGEST_FILE) return null;
  const context = new OfflineAudioContext(1, 1, file.byteLength > SHORT_FILE ? LOW_RATE : FULL_RATE);
  return (await context.decodeAudioData(file)).getChannelData(0);
}

/** The loudest sample of each column, 0 to 1; looking at every `stride`-th sample is enough for a picture. */
export function columnPeaks(samples: Float32Array, columns: number, stride: number): Float32Array {
  const step = Math.max(1, Math.floor(samples.length / columns));
  return Float32Array.from({ length: columns }, (_, column) => {
    const end = Math.min(samples.length, (column + 1) * step);
    let peak = 0;
    for (let at = column * step; at < end; at += stride) peak = Math.max(peak, Math.abs(samples[at]!));
    return peak;
  });
}

export interface WaveLook {
  fill: string | CanvasGradient;
  /** Pixels that even silence gets. */
  leastHeight: number;
  /** How much of the canvas height the loudest sound may take, 0 to 1. */
  share: number;
}

/** Gives the canvas as many pixels as it covers on the screen, times `density`, and clears it. */
export function sizeCanvas(canvas: HTMLCanvasElement, density: number): void {
  canvas.width = Math.max(1, Math.round(canvas.clientWidth * density));
  canvas.height = Math.max(1, Math.round(canvas.clientHeight * density));
}

/** One bar for each pixel column, centred vertically. */
export function veSongAm(canvas: HTMLCanvasElement, peaks: Float32Array, look: WaveLook): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const { width, height } = canvas;
  context.fillStyle = look.fill;
  for (let x = 0; x < width; x++) {
    const peak = peaks[Math.floor((x / width) * peaks.length)] ?? 0;
    const bar = Math.max(look.leastHeight, peak * height * look.share);
    context.fillRect(x, (height - bar) / 2, 1, bar);
  }
}
