// A scene as a moving picture with transparency, for `saveFile`.
import { pixelsOf } from '../canvas.ts';
import { type Bytes, ffmpeg } from '../studio.ts';
import { frameTimes, type Scene, still } from './scene.ts';

function encodeFrames(scene: Scene, density: number, codec: string, extension: string): Promise<Bytes> {
  const frames = frameTimes(scene).map(seconds => pixelsOf(still(scene, seconds, density)));
  const { width, height } = frames[0]!;
  const input = `-f rawvideo -pix_fmt rgba -s ${width}x${height} -framerate ${scene.fps} -i -`;
  const args = `${input} -fflags +bitexact ${codec}`.split(' ');
  return ffmpeg(args, new Blob(frames.map(frame => frame.data)), extension);
}

/** Colours are tagged, or a browser guesses them from the size of the clip. */
const VP9 =
  '-vf scale=out_color_matrix=bt709 -colorspace bt709 -color_primaries bt709 -color_trc iec61966-2-1 ' +
  '-c:v libvpx-vp9 -pix_fmt yuva420p -b:v 0 -auto-alt-ref 0 -cpu-used 4 -row-mt 1';

/** A lower `crf` is finer and larger. */
export const encodeWebm = (scene: Scene, density = 1, crf = 26): Promise<Bytes> =>
  encodeFrames(scene, density, `${VP9} -crf ${crf}`, 'webm');

/** A PNG that loops for ever. It is lossless, so keep it short and small. */
export const encodeApng = (scene: Scene, density = 1): Promise<Bytes> =>
  encodeFrames(scene, density, '-pred mixed -plays 0 -f apng', 'png');
