// npm run artwork [family [piece ...]]: draws into app/public and writes contact sheets into build/artwork.
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { launchBrowser } from '../../tests/support/browser.ts';
import { startStudioServer } from './server.ts';
import { ARTWORK, SHEETS } from './services.ts';

const FAMILIES = join(ARTWORK, 'families');

async function bundle(name: string): Promise<string> {
  const contents = `
    import { family } from './families/${name}/index.ts';
    import { drawFamily } from './studio/in-page.ts';
    globalThis.draw = pieces => drawFamily('${name}', family, pieces);`;
  const { outputFiles } = await build({
    stdin: { contents, resolveDir: ARTWORK },
    bundle: true,
    write: false,
  });
  return outputFiles[0]!.text;
}

async function drawInBrowser(name: string, pieces: string[]): Promise<void> {
  const content = await bundle(name);
  const [server, browser] = await Promise.all([startStudioServer(), launchBrowser()]);
  try {
    const page = await browser.newPage();
    page.on('console', message => message.type() !== 'warning' && console.log(message.text()));
    page.on('pageerror', error => console.error(error));
    await page.goto(server.url);
    await page.addScriptTag({ content });
    await page.evaluate(`draw(${JSON.stringify(pieces)})`);
    console.log(`Sheet: ${join(SHEETS, name)}.jpg`);
  } finally {
    await browser.close();
    server.stop();
  }
}

const known = readdirSync(FAMILIES);
const [wanted, ...pieces] = process.argv.slice(2);
if (wanted && !known.includes(wanted)) {
  console.error(`Unknown family "${wanted}". Known: ${known.join(', ')}`);
  process.exit(2);
}
for (const name of wanted ? [wanted] : known) {
  const script = join(FAMILIES, name, 'script.ts');
  if (existsSync(script)) await import(pathToFileURL(script).href);
  else await drawInBrowser(name, pieces);
}
