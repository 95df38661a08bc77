// npm run artwork [family [piece ...]]: draws into app/public and writes contact sheets into build/artwork.
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { runInStudio } from './run.ts';
import { ARTWORK, SHEETS } from './services.ts';

const FAMILIES = join(ARTWORK, 'families');

/**
 * The recipe is source text that runInStudio bundles, with imports relative to the artwork folder.
 * JSON.stringify turns the pieces into an array literal; an empty one makes drawFamily draw the
 * whole family.
 */
async function drawInBrowser(name: string, pieces: string[]): Promise<void> {
  await runInStudio(`
    import { family } from './families/${name}/index.ts';
    import { drawFamily } from './studio/in-page.ts';
    export const run = () => drawFamily('${name}', family, ${JSON.stringify(pieces)});`);
  console.log(`Sheet: ${join(SHEETS, name)}.jpg`);
}

const known = readdirSync(FAMILIES);
const [wanted, ...pieces] = process.argv.slice(2);
if (wanted && !known.includes(wanted)) {
  console.error(`Unknown family "${wanted}". Known: ${known.join(', ')}`);
  process.exit(2);
}
for (const name of wanted ? [wanted] : known) {
  const script = join(FAMILIES, name, 'script.ts');
  // Importing the script runs it here in Node, and the pieces are not passed on. Import needs a
  // file URL, because a bare Windows path would fail.
  if (existsSync(script)) await import(pathToFileURL(script).href);
  else await drawInBrowser(name, pieces);
}
