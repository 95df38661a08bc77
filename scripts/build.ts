// Builds the pages: every .ts and .css file that stands directly in a folder of app/public is one script
// or style sheet that a page loads; whatever they import stands in subfolders. The result lies in
// build/pages, which the server looks into before app/public.
import { globSync, readFileSync } from 'node:fs';
import { readFile, rm } from 'node:fs/promises';
import { relative, resolve } from 'node:path';
import autoprefixer from 'autoprefixer';
import { build, type Plugin } from 'esbuild';
import postcss from 'postcss';
import tailwind from 'tailwindcss';
import tailwindConfig from '../tailwind.config.ts';
import { replaceFile } from './replace-file.ts';
import { fillShellScript } from './shell-script.ts';
import { vendorFiles } from './vendor.ts';

const SOURCE = resolve(import.meta.dirname, '../app/public');
const TARGET = resolve(import.meta.dirname, '../build/pages');

/** Addresses of images and fonts in style sheets are the server's own and stay as they are written. */
const keepAddresses: Plugin = {
  name: 'keep-addresses',
  setup({ onResolve }) {
    onResolve({ filter: /.*/ }, ({ kind, path }) => (kind === 'url-token' ? { path, external: true } : null));
  },
};

/** Files by their absolute paths. */
type Output = [path: string, content: string | Uint8Array][];

async function bundle(): Promise<Output> {
  const { outputFiles } = await build({
    entryPoints: globSync(['*/*.ts', '*/*.css'], { cwd: SOURCE })
      .filter(path => !path.endsWith('.d.ts'))
      .map(path => resolve(SOURCE, path)),
    outdir: TARGET,
    outbase: SOURCE,
    bundle: true,
    format: 'iife',
    // OBS 28 to 30, which load the overlay pages, and the oldest phones that press tiles
    target: ['chrome103', 'safari15.4'],
    sourcemap: true,
    charset: 'utf8',
    plugins: [keepAddresses],
    logLevel: 'warning',
    write: false,
  });
  return outputFiles.map(({ path, contents }) => [path, contents]);
}

async function utilityClasses(): Promise<Output> {
  const sheet = '@tailwind base;@tailwind components;@tailwind utilities;';
  const { css } = await postcss([
    tailwind(tailwindConfig),
    autoprefixer({ overrideBrowserslist: 'chrome >= 103' }),
  ]).process(sheet, { from: undefined });
  return [[resolve(TARGET, 'shared/utilities.css'), css]];
}

const INCLUDE = /<!-- include (\S+) -->/g;

/** <!-- include shared/markup/setup-head.html --> puts a piece of markup in its place; a piece may include others. */
const withPieces = (html: string): string =>
  html.replace(INCLUDE, (_, name: string) => withPieces(readFileSync(resolve(SOURCE, name), 'utf8').trim()));

async function markup(): Promise<Output> {
  const pages: Output = [];
  for (const page of globSync('*/*.html', { cwd: SOURCE })) {
    const source = await readFile(resolve(SOURCE, page), 'utf8');
    const result = withPieces(source);
    if (result !== source) pages.push([resolve(TARGET, page), result]);
  }
  return pages;
}

const shellScripts = (): Promise<Output> =>
  Promise.all(
    globSync('*/*.sh', { cwd: SOURCE }).map(async path => [
      resolve(TARGET, path),
      fillShellScript(await readFile(resolve(SOURCE, path), 'utf8')),
    ]),
  );

const vendor = (): Promise<Output> =>
  Promise.all(vendorFiles().map(async ([address, file]) => [resolve(TARGET, address), await readFile(file)]));

/** No file that is still wanted is ever missing or half written: a server or a test may be reading it. */
export async function buildPages(): Promise<void> {
  const output = new Map(
    (await Promise.all([bundle(), utilityClasses(), markup(), shellScripts(), vendor()])).flat(),
  );
  await Promise.all([...output].map(([path, content]) => replaceFile(path, content)));
  const built = globSync('**/*.*', { cwd: TARGET, exclude: ['**/*.tmp'] }).map(path => resolve(TARGET, path));
  await Promise.all(built.filter(path => !output.has(path)).map(path => rm(path, { force: true })));
}

if (import.meta.main) {
  const start = performance.now();
  await buildPages();
  console.log(
    `Pages built into ${relative(process.cwd(), TARGET)} in ${Math.round(performance.now() - start)} ms`,
  );
}
