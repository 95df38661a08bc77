// The part of the studio that runs in the browser, bundled with one family.
import type { Picture } from '../kit/canvas.ts';
import { loadFonts } from '../kit/lettering.ts';
import { closeUps, contactSheet } from '../kit/sheet.ts';
import { ask, encode, type Family } from '../kit/studio.ts';

async function saveSheet(path: string, picture: Picture): Promise<void> {
  await ask('sheet', { path: `${path}.jpg` }, new Blob([await encode(picture, 'jpg')]));
}

export async function drawFamily(name: string, family: Family, wanted: string[]): Promise<void> {
  // Checked before anything is drawn, so a mistyped piece stops the run without writing a file.
  const unknown = wanted.filter(piece => !(piece in family));
  if (unknown.length > 0) {
    throw new Error(`No piece ${unknown.join(', ')} in ${name}. Known: ${Object.keys(family).join(', ')}`);
  }
  await loadFonts();
  // Fonts come before the pieces, which may letter with them. The pieces run one at a time, and
  // all must be done before contactSheet, which takes no arguments and relies on what they left in
  // the kit.
  for (const piece of wanted.length > 0 ? wanted : Object.keys(family)) await family[piece]!();
  await saveSheet(name, contactSheet());
  for (const [file, picture] of closeUps()) await saveSheet(`${name}/${file}`, picture);
}
