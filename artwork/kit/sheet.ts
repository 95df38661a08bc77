// The contact sheet: every picture of a run on a dark and on a light ground.
import { blank, contextOf, type Picture } from './canvas.ts';

const GROUNDS = ['#1b1526', '#e9e4da'];
const CELL = 300;
const GAP = 10;
const CAPTION = 18;
const PAIRS_IN_ROW = 3;

const shown = new Map<string, Picture>();

/** Puts a picture on the sheet without shipping it: layers put together, a strip of frames. */
export function show(name: string, picture: Picture): void {
  shown.set(name, picture);
}

function onBothGrounds(picture: Picture, width: number, height: number): Picture {
  const pair = blank(2 * (width + GAP), height + GAP);
  const context = contextOf(pair);
  const scale = Math.min(1, width / picture.width, height / picture.height);
  const [across, down] = [picture.width * scale, picture.height * scale];
  for (const [index, ground] of GROUNDS.entries()) {
    const left = index * (width + GAP);
    context.fillStyle = ground;
    context.fillRect(left, 0, width + GAP, pair.height);
    context.drawImage(picture, left + (width + GAP - across) / 2, (pair.height - down) / 2, across, down);
  }
  return pair;
}

export function contactSheet(): Picture {
  const [width, height] = [2 * (CELL + GAP), CELL + GAP + CAPTION];
  const sheet = blank(
    width * Math.min(PAIRS_IN_ROW, shown.size),
    height * Math.ceil(shown.size / PAIRS_IN_ROW),
  );
  const context = contextOf(sheet);
  context.fillRect(0, 0, sheet.width, sheet.height);
  context.fillStyle = '#fff';
  context.font = '13px sans-serif';
  for (const [index, [name, picture]] of [...shown].entries()) {
    const [x, y] = [(index % PAIRS_IN_ROW) * width, Math.floor(index / PAIRS_IN_ROW) * height];
    context.fillText(`${name}  ${picture.width}×${picture.height}`, x + 4, y + 13);
    context.drawImage(onBothGrounds(picture, CELL, CELL), x, y + CAPTION);
  }
  return sheet;
}

/** Each picture at its full size, by a name that a file can have. */
export function* closeUps(): Generator<[name: string, picture: Picture]> {
  for (const [name, picture] of shown) {
    const fileName = name
      .replace(/\.\w+$/, '')
      .split('/')
      .slice(-2)
      .join('-');
    yield [fileName, onBothGrounds(picture, picture.width, picture.height)];
  }
}
