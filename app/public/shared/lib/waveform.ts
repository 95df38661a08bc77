/** Decoding takes about twenty times the file's size in memory; a larger file goes without its picture. */
const LARGEST_FILE = 12 * 1024 * 1024;

/**
 * The samples of a sound file's first channel, or null when the file is too large or the page has no Web
 * Audio. Throws when the file cannot be fetched or decoded.
 */
export async function docSongAm(url: string): Promise<Float32Array | null> {
  if (typeof AudioContext === 'undefined') return null;
  const response = await fetch(url);
  if (!response.ok) throw new Error(`${url}: ${response.status}`);
  if (Number(response.headers.get('content-length')) > LARGEST_FILE) {
    await response.body?.cancel();
    return null;
  }
  const file = await response.arrayBuffer();
  if (file.byteLength > LARGEST_FILE) return null;
  const context = new AudioContext();
  try {
    return (await context.decodeAudioData(file)).getChannelData(0);
  } finally {
    void context.close();
  }
}
