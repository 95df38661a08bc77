// Builds the pages: every .ts and .css file that stands directly in a folder of app/public is one script
// or style sheet that a page loads; whatever they import stands in subfolders. The result lies in
// build/pages, which the server looks into before app/public.
import { globSync } from 'node:fs';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { relative, resolve } from 'node:path';
import autoprefixer from 'autoprefixer';
import { build, type Plugin } from 'esbuild';
import postcss from 'postcss';
import tailwind from 'tailwindcss';
import tailwindConfig from '../tailwind.config.ts';

const SOURCE = resolve(import.meta.dirname, '../app/public');
const TARGET = resolve(import.meta.dirname, '../build/pages');

/** OBS 28 to 30 carry this browser, and they load the overlay pages. */
const OLDEST_BROWSER = 'chrome103';

/** Addresses of images and fonts in style sheets are the server's own and stay as they are written. */
const keepAddresses: Plugin = {
  name: 'keep-addresses',
  setup({ onResolve }) {
    onResolve({ filter: /.*/ }, ({ kind, path }) => (kind === 'url-token' ? { path, external: true } : null));
  },
};

async function bundle(): Promise<void> {
  await build({
    entryPoints: globSync(['*/*.ts', '*/*.css'], { cwd: SOURCE })
      .filter(path => !path.endsWith('.d.ts'))
      .map(path => resolve(SOURCE, path)),
    outdir: TARGET,
    outbase: SOURCE,
    bundle: true,
    format: 'iife',
    target: OLDEST_BROWSER,
    sourcemap: true,
    charset: 'utf8',
    plugins: [keepAddresses],
    logLevel: 'warning',
  });
}

async function utilityClasses(): Promise<void> {
  const sheet = '@tailwind base;@tailwind components;@tailwind utilities;';
  const { css } = await postcss([
    tailwind(tailwindConfig),
    autoprefixer({ overrideBrowserslist: 'chrome >= 103' }),
  ]).process(sheet, { from: undefined });
  await mkdir(`${TARGET}/shared`, { recursive: true });
  await writeFile(`${TARGET}/shared/utilities.css`, css);
}

/** Pages share pieces of markup: <!-- include shared/markup/setup-head.html --> puts one in its place. */
async function markup(): Promise<void> {
  for (const page of globSync('*/*.html', { cwd: SOURCE })) {
    const source = await readFile(resolve(SOURCE, page), 'utf8');
    const names = [...source.matchAll(/<!-- include (\S+) -->/g)].map(([, name]) => name!);
    if (names.length === 0) continue;
    let result = source;
    for (const name of names) {
      const piece = await readFile(resolve(SOURCE, name), 'utf8');
      result = result.replace(`<!-- include ${name} -->`, () => piece.trim());
    }
    await mkdir(resolve(TARGET, page, '..'), { recursive: true });
    await writeFile(resolve(TARGET, page), result);
  }
}

export async function buildPages(): Promise<void> {
  await rm(TARGET, { recursive: true, force: true });
  await Promise.all([bundle(), utilityClasses(), markup()]);
}

if (import.meta.main) {
  const start = performance.now();
  await buildPages();
  console.log(
    `Pages built into ${relative(process.cwd(), TARGET)} in ${Math.round(performance.now() - start)} ms`,
  );
}
