// Knocks and bells, summed from their modes of vibration and heard in a wooden hall.
import { type Family, ffmpeg, type Picture, paint, saveFile, seeded, show, TURN } from '../../kit/index.ts';

/** A mode's pitch as a multiple of the lowest, its level, and the seconds in which it falls to a third. */
type Mode = readonly [ratio: number, level: number, decaySeconds: number];

interface Instrument {
  pitchHz: number;
  modes: readonly Mode[];
  /** A cast bell is never quite round: each mode has a twin about this far away, and the two beat. */
  beatHz: number;
  /** The noise of the blow. */
  strike: { level: number; decaySeconds: number; cutoffHz: number };
  hall: { level: number; decaySeconds: number };
  seconds: number;
}

const RATE = 44_100;
const PEAK = 0.7;

const INSTRUMENTS: Record<string, Instrument> = {
  'mo-nhe': {
    pitchHz: 690,
    modes: [
      [1, 1, 0.026],
      [1.58, 0.22, 0.013],
      [2.7, 0.1, 0.007],
    ],
    beatHz: 0,
    strike: { level: 0.5, decaySeconds: 0.002, cutoffHz: 2200 },
    hall: { level: 0.16, decaySeconds: 0.06 },
    seconds: 0.32,
  },
  mo: {
    pitchHz: 470,
    modes: [
      [1, 1, 0.04],
      [0.52, 0.25, 0.02],
      [1.63, 0.4, 0.018],
      [2.76, 0.25, 0.01],
      [4.3, 0.12, 0.005],
    ],
    beatHz: 0,
    strike: { level: 0.9, decaySeconds: 0.003, cutoffHz: 3200 },
    hall: { level: 0.22, decaySeconds: 0.09 },
    seconds: 0.48,
  },
  'chuong-nho': {
    pitchHz: 1046,
    modes: [
      [1, 1, 1],
      [2.02, 0.12, 0.6],
      [2.74, 0.55, 0.55],
      [5.1, 0.25, 0.24],
      [6.4, 0.08, 0.14],
      [8.1, 0.1, 0.09],
    ],
    beatHz: 3.1,
    strike: { level: 0.25, decaySeconds: 0.002, cutoffHz: 7000 },
    hall: { level: 0.25, decaySeconds: 0.25 },
    seconds: 3.4,
  },
  'chuong-dong': {
    pitchHz: 294,
    modes: [
      [1, 1, 1.9],
      [2.01, 0.3, 1.3],
      [2.78, 0.8, 1.2],
      [4.07, 0.2, 0.7],
      [5.2, 0.42, 0.55],
      [8.2, 0.2, 0.28],
      [11.7, 0.1, 0.14],
      [15.4, 0.05, 0.07],
    ],
    beatHz: 1.7,
    strike: { level: 0.5, decaySeconds: 0.006, cutoffHz: 2600 },
    hall: { level: 0.3, decaySeconds: 0.33 },
    seconds: 5.6,
  },
  // Phones play little below 300 Hz, so the great bell's upper modes are strong and long.
  'dai-hong-chung': {
    pitchHz: 87,
    modes: [
      [1, 0.7, 3.6],
      [2.02, 1, 2.9],
      [2.76, 0.75, 2.4],
      [3.98, 0.8, 2.2],
      [5.22, 0.7, 1.7],
      [6.7, 0.45, 1.2],
      [8.45, 0.4, 0.85],
      [10.9, 0.25, 0.55],
      [13.8, 0.16, 0.33],
      [18.3, 0.1, 0.18],
    ],
    beatHz: 0.9,
    strike: { level: 3, decaySeconds: 0.025, cutoffHz: 520 },
    hall: { level: 0.32, decaySeconds: 0.5 },
    seconds: 8.5,
  },
};

const samplesOf = (seconds: number, at: (time: number) => number) =>
  Float32Array.from({ length: seconds * RATE }, (_, index) => at(index / RATE));

/** Noise that dies away, without what lies above `cutoffHz`. */
function dyingNoise(seed: number, decaySeconds: number, cutoffHz: number): (time: number) => number {
  const chance = seeded(seed);
  const follow = 1 - Math.exp((-TURN * cutoffHz) / RATE);
  let level = 0;
  return time => {
    level += (chance.between(-1, 1) - level) * follow;
    return level * Math.exp(-time / decaySeconds);
  };
}

function struck({ pitchHz, modes, beatHz, strike, seconds }: Instrument): Float32Array<ArrayBuffer> {
  const blow = dyingNoise(1, strike.decaySeconds, strike.cutoffHz);
  return samplesOf(seconds, time => {
    const ring = modes.reduce((sum, [ratio, level, decaySeconds], index) => {
      const [hz, twinHz] = [pitchHz * ratio, pitchHz * ratio + beatHz * (1 + index * 0.31)];
      const wave = 0.7 * Math.sin(TURN * hz * time) + 0.3 * Math.sin(TURN * twinHz * time);
      return sum + level * wave * Math.exp(-time / decaySeconds);
    }, 0);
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
  const echo = samplesOf(decaySeconds * 7, dyingNoise(2, decaySeconds, 3000));
  const strength = Math.sqrt(echo.reduce((sum, sample) => sum + sample * sample, 0));
  const source = new AudioBufferSourceNode(context, { buffer: bufferOf(dry) });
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
  const args = `-f f32le -ar ${RATE} -ac 1 -i - -b:a 128k -fflags +bitexact`.split(' ');
  await saveFile(`donate-overlay/chua/am/${name}.mp3`, await ffmpeg(args, new Blob([samples]), 'mp3'));
  show(name, waveform(samples));
}

export const family: Family = Object.fromEntries(
  Object.entries(INSTRUMENTS).map(([name, instrument]) => [name, () => record(name, instrument)]),
);
