// The scene in the middle of the card, one for each type of donation.
import { asFields, type Fields } from '../../../common/fields.ts';
import type { DonationItem, DonationType } from '../../../types/donations.ts';
import { el } from '../../shared/lib/dom.ts';
import {
  answersOf,
  diceCount,
  dieFace,
  duckPlace,
  REVEAL_AT,
  textOr,
  WHEEL_STOPS_AT,
  wheelAngle,
  wheelSlices,
  winnerAmong,
} from './games.ts';

/**
 * Drawing happens once. The functions hold on to the elements they were made with, so they change
 * the parts already on the page and must not outlive them.
 */
export interface Scene {
  parts: HTMLElement[];
  caption?: string;
  /** Called on every frame. */
  move?(progress: number, result: Fields): void;
  /** A mystery's options arrive only with its result. */
  reveal?(result: Fields, options: Fields): void;
}

export interface SceneSetting {
  laChua: boolean;
  preview: boolean;
  muted: boolean;
}

type Draw = (item: DonationItem, setting: SceneSetting) => Scene;

const part = (className: string, ...children: (Node | string)[]) => el('div', { className }, ...children);

/**
 * Left and top in per cent, then a delay in seconds. A negative delay starts the animation partway
 * through, so the floaters do not move in step.
 */
const FLOATERS = [
  [15, 24, 0],
  [77, 23, -1],
  [25, 72, -2],
  [72, 70, -0.4],
  [45, 8, -1.5],
];
const WAVE_HEIGHTS = [25, 42, 65, 88, 54, 98, 72, 42, 79, 95, 57, 37, 62, 43, 25];
const SLICE_COLOURS = [
  '#ffb1b3',
  '#a7e4d4',
  '#b8a3e9',
  '#ffdaa5',
  '#a0c7f6',
  '#efaddb',
  '#c5d89b',
  '#b6aef5',
];
const QUIZ_ANSWERS = ['Một lời chúc', 'Một bài hát', 'Một nụ cười', 'Một trái tim'];
const MOST_QUIZ_ANSWERS = 6;

const thanks: Draw = (_item, { laChua }) => {
  const floaters = FLOATERS.map(([x, y, offset], index) => {
    const css = { left: `${x}%`, top: `${y}%`, animationDelay: `${offset}s` };
    return el('div', { className: 'floater', css }, index % 2 ? '✦' : '♥');
  });
  return {
    parts: [part('ring'), part('heart', '♥'), ...floaters],
    caption: laChua ? 'Một chút công đức, cả năm an vui' : 'Một chút yêu thương, thật nhiều niềm vui',
  };
};

const voice: Draw = (_item, { muted, preview }) => {
  // Each bar runs 0.12 seconds further ahead than the one before it: the sixth starts 0.6 seconds
  // into its animation.
  const bars = WAVE_HEIGHTS.map((height, index) =>
    el('i', { css: { height: `${height}px`, animationDelay: `${-0.12 * index}s` } }),
  );
  const unmuted = preview ? 'Bật giọng đọc để nghe lời nhắn' : 'Lời nhắn của bạn đang được cất lên';
  return {
    parts: [part('note', '♫'), part('wave', ...bars)],
    caption: muted ? 'Bản xem trước đang tắt tiếng' : unmuted,
  };
};

/**
 * Letters count up from code 65, so the third answer becomes "C. …".
 */
const lettered = (answers: string[]) =>
  answers.map((answer, index) => part('option', `${String.fromCharCode(65 + index)}. ${answer}`));

const mystery: Draw = () => {
  const box = part(
    'gift',
    part('gift-star', '✦'),
    part('gift-body'),
    part('gift-lid', part('gift-bow', '∞')),
  );
  return {
    parts: [box],
    caption: 'Một món quà đang chờ được mở…',
    reveal(result, options) {
      const answers = lettered(answersOf(options) ?? []);
      // A missing or unknown position finds no element, and then no answer is marked.
      answers[result['index'] as number]?.classList.add('correct');
      const question = part('question', textOr(options['question'], 'Một bất ngờ dành riêng cho bạn'));
      const heading = part('opened-caption', '✦ HỘP QUÀ ĐÃ MỞ');
      // The parent is the scene box, so this removes the waiting caption along with the gift.
      box.parentElement?.replaceChildren(part('opened', heading, question, part('options', ...answers)));
    },
  };
};

const quiz: Draw = item => {
  const options = asFields(item.options);
  // The defaults stand in only when answers is not a list; an empty list gives no boxes. The cut
  // comes before the winner is looked up, so a winning answer after the sixth marks nothing.
  const answers = (answersOf(options) ?? QUIZ_ANSWERS).slice(0, MOST_QUIZ_ANSWERS);
  const boxes = lettered(answers);
  const question = part('question', textOr(options['question'], 'Hôm nay bạn muốn gửi điều gì đến idol?'));
  return {
    parts: [part('asker'), part('quiz', question, part('options', ...boxes))],
    reveal: result => boxes[winnerAmong(answers, result)]?.classList.add('correct'),
  };
};

const duck: Draw = ({ donorName }) => {
  // The donor always has the first lane. A result that gives a position counts in this order.
  const names = [donorName, 'Vịt Mây', 'Vịt Nắng', 'Vịt Kem'];
  const runners = names.map(name => part('runner', part('duck', '🦆'), part('duck-name', name)));
  const lanes = runners.map(runner => part('lane', runner));
  return {
    parts: [part('pond', ...lanes)],
    move(progress, result) {
      // Looked up again on each frame, because the result may arrive during the race. Until then
      // the winner is -1 and no duck heads for the winning place. With progress at 0.34, half of
      // the running time, a winning duck stands at 8 + 77 × 0.5 = 46.5.
      const winner = winnerAmong(names, result);
      for (const [lane, runner] of runners.entries())
        runner.style.transform = `translateX(${duckPlace(lane, winner, progress)}%)`;
      lanes[winner]?.classList.toggle('finished', progress >= REVEAL_AT);
    },
  };
};

const dice: Draw = item => {
  const all = Array.from({ length: diceCount(asFields(item.options)) }, () => part('die', '?'));
  return {
    parts: all,
    caption: 'Lắc một chút, bất ngờ một chút',
    reveal(result) {
      for (const [index, die] of all.entries()) {
        // A die whose value is missing or not a whole number from 1 to 6 keeps its question mark.
        die.textContent = dieFace(result, index);
        die.dataset['face'] = die.textContent;
      }
    },
  };
};

const wheel: Draw = item => {
  const slices = wheelSlices(asFields(item.options));
  const span = 360 / slices.length;
  const labels = slices.map((text, index) => {
    const label = part('slice', text);
    // Half a slice is added to reach the middle: with eight slices of 45 degrees the first label
    // stands at 22.5.
    label.style.setProperty('--at', `${(index + 0.5) * span}deg`);
    return label;
  });
  // Each colour claims to start at 0, but CSS moves a stop that lies before its predecessor up to
  // it. With eight slices the second colour therefore fills 45 to 90 degrees, with a sharp edge.
  // Colours repeat from the ninth slice on.
  const fan = slices.map(
    (_, index) => `${SLICE_COLOURS[index % SLICE_COLOURS.length]} 0 ${(index + 1) * span}deg`,
  );
  const disc = el(
    'div',
    { className: 'wheel', css: { background: `conic-gradient(${fan.join()})` } },
    ...labels,
  );
  const rim = part('wheel-rim', disc, part('wheel-hub', '✦'), part('wheel-pointer'));
  // Read once per wheel. With reduced motion the disc does not spin but jumps to its final angle
  // at the reveal.
  const standsStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  return {
    parts: [rim],
    move(progress, result) {
      rim.classList.toggle('fast', progress < WHEEL_STOPS_AT / 2);
      // With eight slices and index 2 the final angle is 2160 - 2.5 × 45 = 2047.5. The middle of
      // that slice lies at 112.5 degrees, and the two add up to six whole turns, which brings it
      // to the top.
      disc.style.setProperty('--turn', `${wheelAngle(slices.length, result, progress, standsStill)}deg`);
    },
  };
};

const claw: Draw = () => {
  const toys = [part('toy', '🧸'), part('toy', '🐰'), part('prize', '🧸')];
  const machine = part('claw', part('rail'), part('cable', part('hook', '♧')), ...toys);
  // A result without a success field counts as a failed grab.
  return { parts: [machine], reveal: ({ success }) => machine.classList.add(success ? 'success' : 'failed') };
};

/**
 * The record type makes the compiler ask for a scene whenever a donation type is added.
 */
const SCENES: Record<DonationType, Draw> = { thanks, voice, mystery, duck, dice, wheel, quiz, claw };

export function drawScene(box: HTMLElement, item: DonationItem, setting: SceneSetting): Scene {
  // The type is not checked at run time, so an unknown one gets a plain heart, with no caption,
  // movement or reveal.
  const scene = SCENES[item.type]?.(item, setting) ?? { parts: [part('heart', '♥')] };
  // Assigning the whole class name also removes the class of the former scene.
  box.className = `scene scene-${item.type}`;
  box.replaceChildren(...scene.parts);
  if (scene.caption) box.append(part('scene-caption', scene.caption));
  return scene;
}
