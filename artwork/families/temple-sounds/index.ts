// Knocks and bells, summed from their modes of vibration and heard in a wooden hall.
import { type Family, ffmpeg, type Picture, paint, saveFile, seeded, show, TURN } from '../../kit/index.ts';

/**
 * `ratios`, `levels` and `decaySeconds` are parallel lists: `struck` walks `ratios` and reads the
 * other two at the same index, so a list that is too short turns the sound into NaN.
 */
interface Instrument {
  pitchHz: number;
  /** For each mode: its pitch as a multiple of `pitchHz`, its level, and the time in which it falls to a third. */
  ratios: readonly number[];
  levels: readonly number[];
  decaySeconds: readonly number[];
  /** A cast bell is never quite round: each mode has a twin about this far away, and the two beat. */
  beatHz: number;
  /** The noise of the blow. */
  strike: { level: number; decaySeconds: number; cutoffHz: number };
  hall: { level: number; decaySeconds: number };
  /**
   * Length of the finished recording. The hall adds no time to it, so an echo still sounding at
   * this point is cut.
   */
  seconds: number;
}

const RATE = 44_100;
const PEAK = 0.7;

const INSTRUMENTS: Record<string, Instrument> = {
  'mo-nhe': {
    pitchHz: 690,
    ratios: [1, 1.58, 2.7],
    levels: [1, 0.22, 0.1],
    decaySeconds: [0.026, 0.013, 0.007],
    beatHz: 0,
    strike: { level: 0.5, decaySeconds: 0.002, cutoffHz: 2200 },
    hall: { level: 0.16, decaySeconds: 0.06 },
    seconds: 0.32,
  },
  mo: {
    pitchHz: 470,
    ratios: [1, 0.52, 1.63, 2.76, 4.3],
    levels: [1, 0.25, 0.4, 0.25, 0.12],
    decaySeconds: [0.04, 0.02, 0.018, 0.01, 0.005],
    beatHz: 0,
    strike: { level: 0.9, decaySeconds: 0.003, cutoffHz: 3200 },
    hall: { level: 0.22, decaySeconds: 0.09 },
    seconds: 0.48,
  },
  'chuong-nho': {
    pitchHz: 1046,
    ratios: [1, 2.02, 2.74, 5.1, 6.4, 8.1],
    levels: [1, 0.12, 0.55, 0.25, 0.08, 0.1],
    decaySeconds: [1, 0.6, 0.55, 0.24, 0.14, 0.09],
    beatHz: 3.1,
    strike: { level: 0.25, decaySeconds: 0.002, cutoffHz: 7000 },
    hall: { level: 0.25, decaySeconds: 0.25 },
    seconds: 3.4,
  },
  'chuong-dong': {
    pitchHz: 294,
    ratios: [1, 2.01, 2.78, 4.07, 5.2, 8.2, 11.7, 15.4],
    levels: [1, 0.3, 0.8, 0.2, 0.42, 0.2, 0.1, 0.05],
    decaySeconds: [1.9, 1.3, 1.2, 0.7, 0.55, 0.28, 0.14, 0.07],
    beatHz: 1.7,
    strike: { level: 0.5, decaySeconds: 0.006, cutoffHz: 2600 },
    hall: { level: 0.3, decaySeconds: 0.33 },
    seconds: 5.6,
  },
  // Phones play little below 300 Hz, so the great bell's upper modes are strong and long.
  'dai-hong-chung': {
    pitchHz: 87,
    ratios: [1, 2.02, 2.76, 3.98, 5.22, 6.7, 8.45, 10.9, 13.8, 18.3],
    levels: [0.7, 1, 0.75, 0.8, 0.7, 0.45, 0.4, 0.25, 0.16, 0.1],
    decaySeconds: [3.6, 2.9, 2.4, 2.2, 1.7, 1.2, 0.85, 0.55, 0.33, 0.18],
    beatHz: 0.9,
    strike: { level: 3, decaySeconds: 0.025, cutoffHz: 520 },
    hall: { level: 0.32, decaySeconds: 0.5 },
    seconds: 8.5,
  },
};

/**
 * Calls `at` once for each sample, in rising time, which the noise of `dyingNoise` relies on. A
 * fractional length is cut to whole samples.
 */
const samplesOf = (seconds: number, at: (time: number) => number) =>
  Float32Array.from({ length: seconds * RATE }, (_, index) => at(index / RATE));

/** Noise that dies away, without what lies above `cutoffHz`. */
function dyingNoise(seed: number, decaySeconds: number, cutoffHz: number): (time: number) => number {
  const chance = seeded(seed);
  // Share of the gap that a one-pole low-pass filter closes at each sample: a cutoff of 2200 Hz
  // gives 1 - exp(-0.313), about 0.27, and 520 Hz about 0.07, a duller noise.
  const follow = 1 - Math.exp((-TURN * cutoffHz) / RATE);
  let level = 0;
  // Keeps state: the filter moves on one step per call whatever `time` says, so call it once per
  // sample and don't share it between two sounds.
  return time => {
    level += (chance.between(-1, 1) - level) * follow;
    return level * Math.exp(-time / decaySeconds);
  };
}

function struck(instrument: Instrument): Float32Array<ArrayBuffer> {
  const { pitchHz, ratios, levels, decaySeconds, beatHz, strike, seconds } = instrument;
  const blow = dyingNoise(1, strike.decaySeconds, strike.cutoffHz);
  return samplesOf(seconds, time => {
    const ring = ratios.reduce((sum, ratio, index) => {
      // Higher modes beat faster: for `chuong-dong` the third twin lies 1.7 * 1.62, about 2.75 Hz,
      // above its mode. With `beatHz` 0 the two pitches are equal and add up to one plain sine.
      const [hz, twinHz] = [pitchHz * ratio, pitchHz * ratio + beatHz * (1 + index * 0.31)];
      // Uneven shares that add up to 1, so a beat dips to 0.4 of the level and not to silence.
      const wave = 0.7 * Math.sin(TURN * hz * time) + 0.3 * Math.sin(TURN * twinHz * time);
      return sum + levels[index]! * wave * Math.exp(-time / decaySeconds[index]!);
    }, 0);
    // Ramps up over 0.8 ms, about 35 samples, so the sound starts from exactly 0 and without a
    // click.
    return (ring + strike.level * blow(time)) * Math.min(1, time / 0.0008);
  });
}

async function inHall(
  dry: Float32Array<ArrayBuffer>,
  { level, decaySeconds }: Instrument['hall'],
): Promise<Float32Array> {
  const context = new OfflineAudioContext(1, dry.length, RATE);
  const bufferOf = (samples: Float32Array<ArrayBuffer>) => {
    const buffer = context.createBuffer(1, samples.length, RATE);
    buffer.copyToChannel(samples, 0);
    return buffer;
  };
  // After seven decay times the noise is below a thousandth of its start, so its end is not heard
  // as a cut.
  const echo = samplesOf(decaySeconds * 7, dyingNoise(2, decaySeconds, 3000));
  const strength = Math.sqrt(echo.reduce((sum, sample) => sum + sample * sample, 0));
  const source = new AudioBufferSourceNode(context, { buffer: bufferOf(dry) });
  // Dividing by `strength` ties the echo's energy to `level` and not to its length: 0.22 gives a
  // root sum of squares of 0.11. The convolver's own normalization is off, as it would undo this.
  const buffer = bufferOf(echo.map(sample => (sample * level) / strength / 2));
  source
    .connect(new ConvolverNode(context, { buffer, disableNormalization: true }))
    .connect(context.destination);
  source.connect(context.destination);
  source.start();
  return (await context.startRendering()).getChannelData(0);
}

/** At full level, with its last third fading to silence. */
function mastered(samples: Float32Array): Float32Array<ArrayBuffer> {
  const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  // Stays 1 for the first two thirds, then falls as a squared sine: five sixths of the way through
  // it is 0.5.
  const fade = (index: number) =>
    Math.sin((Math.min(1, 3 * (1 - index / samples.length)) * Math.PI) / 2) ** 2;
  return samples.map((sample, index) => (sample / loudest) * PEAK * fade(index));
}

function waveform(samples: Float32Array): Picture {
  return paint(600, 200, pen => {
    const step = samples.length / 600;
    for (let x = 0; x < 600; x++) {
      const height = 100 * Math.max(...samples.subarray(x * step, (x + 1) * step).map(Math.abs));
      pen.fill(`M${x} ${100 - height}h1v${2 * height}h-1Z`, '#d98a1f');
    }
  });
}

async function record(name: string, instrument: Instrument): Promise<void> {
  const samples = mastered(await inHall(struck(instrument), instrument.hall));
  // Raw samples carry no header, so format, rate and channel count are spelled out for ffmpeg.
  // `bitexact` keeps build-dependent data out of the file.
  const args = `-f f32le -ar ${RATE} -ac 1 -i - -b:a 128k -fflags +bitexact`.split(' ');
  await saveFile(`donate-overlay/chua/am/${name}.mp3`, await ffmpeg(args, new Blob([samples]), 'mp3'));
  show(name, waveform(samples));
}

export const family: Family = Object.fromEntries(
  Object.entries(INSTRUMENTS).map(([name, instrument]) => [name, () => record(name, instrument)]),
);
