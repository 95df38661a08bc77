// The wheel's sounds are made on the spot; no audio context exists until the first of them.

const SILENT = 0.0001;
const JINGLE_HZ = [523, 659, 784, 1047];

/** Values with the seconds, from the note's start, at which each is reached. */
type Curve = [value: number, seconds: number][];

interface Note {
  wave: OscillatorType;
  hertz: Curve;
  volume: Curve;
  seconds: number;
}

let audio: AudioContext | undefined;

function follow(parameter: AudioParam, curve: Curve, start: number): void {
  for (const [value, seconds] of curve) {
    if (seconds === 0) parameter.setValueAtTime(value, start);
    else parameter.exponentialRampToValueAtTime(value, start + seconds);
  }
}

function play({ wave, hertz, volume, seconds }: Note, delaySeconds = 0): void {
  try {
    audio ??= new AudioContext();
    if (audio.state === 'suspended') audio.resume().catch(() => {});
    // A browser that waits for a click would keep the notes, and sound them all at once after it.
    if (audio.state === 'suspended' && navigator.userActivation?.hasBeenActive === false) return;
    const start = audio.currentTime + delaySeconds;
    const oscillator = new OscillatorNode(audio, { type: wave });
    const gain = new GainNode(audio);
    follow(oscillator.frequency, hertz, start);
    follow(gain.gain, volume, start);
    oscillator.connect(gain).connect(audio.destination);
    oscillator.onended = () => gain.disconnect();
    oscillator.start(start);
    oscillator.stop(start + seconds);
  } catch {
    // Without an audio device the wheel turns in silence.
  }
}

// biome-ignore format: a curve reads best on one line
export function tach(): void {
  play({ wave: 'square', hertz: [[1800, 0], [600, 0.03]], volume: [[0.08, 0], [SILENT, 0.05]], seconds: 0.06 });
}

// biome-ignore format: a curve reads best on one line
export function tiengTrung(): void {
  const volume: Curve = [[SILENT, 0], [0.18, 0.02], [SILENT, 0.5]];
  for (const [index, pitch] of JINGLE_HZ.entries())
    play({ wave: 'triangle', hertz: [[pitch, 0]], volume, seconds: 0.55 }, index * 0.09);
}
