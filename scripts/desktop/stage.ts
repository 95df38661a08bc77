// Writes the application folder as it ships: the shell, the server with one file for each module, the pages,
// a manifest and the notices. Patches name their files by their paths in this tree. The pages must have been built.
import { cpSync, existsSync, globSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { isBuiltin } from 'node:module';
import { dirname, join, posix, relative, resolve, sep } from 'node:path';
import { build, type Plugin, transform } from 'esbuild';
import { holderOf } from '../../app/server/core/port.ts';
import manifest from '../../package.json' with { type: 'json' };

const ROOT = resolve(import.meta.dirname, '../..');
const APP = join(ROOT, 'app');

export const STAGED_APP = join(ROOT, 'build/app');

/** The shell brings its own Node.js. */
const { node: _, ...dependencies } = manifest.dependencies;

const IMPORT = /(?<=\bfrom |\bimport ?\(?)"([^"\n]+)"(?=;| with|\)|,)/g;

function write(path: string, content: string): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, content);
}

/** Whatever else of app/ the server imports goes under server/, where a patch can reach it. */
const shippedPath = (source: string): string =>
  (source.startsWith('server/') ? source : `server/${source}`).replace(/\.ts$/, '.js');

function requireShipped(specifier: string, importer: string): void {
  const name = /^(@[^/]+\/)?[^/]+/.exec(specifier)?.[0] ?? '';
  if (isBuiltin(specifier) || name === 'electron' || name in dependencies) return;
  throw new Error(`${importer} imports ${specifier}, which is no run-time dependency`);
}

/** Writes one module; gives the sources that it imports. */
async function stageModule(source: string, target: string): Promise<string[]> {
  const text = readFileSync(join(APP, source), 'utf8');
  const shipped = shippedPath(source);
  const imported: string[] = [];
  const { code } = source.endsWith('.ts')
    ? await transform(text, { loader: 'ts', charset: 'utf8' })
    : { code: text };
  const linked = code.replace(IMPORT, (quoted, specifier: string) => {
    if (!specifier.startsWith('.')) {
      requireShipped(specifier, source);
      return quoted;
    }
    const other = posix.join(posix.dirname(source), specifier);
    imported.push(other);
    const path = posix.relative(posix.dirname(shipped), shippedPath(other));
    return `"${path.startsWith('.') ? path : `./${path}`}"`;
  });
  write(join(target, shipped), linked);
  return imported;
}

async function stageServer(target: string): Promise<void> {
  const sources = new Set(globSync('server/**/*.*', { cwd: APP }).map(path => path.replaceAll(sep, '/')));
  for (const source of sources) for (const other of await stageModule(source, target)) sources.add(other);
}

/** The shell has its own copies of the common helpers: the server's stay unloaded until a patch is active. */
const keepServerOutside: Plugin = {
  name: 'keep-server-outside',
  setup({ onResolve }) {
    onResolve({ filter: /\.\.\/server\// }, ({ path, resolveDir }) => {
      const source = relative(APP, resolve(resolveDir, path)).replaceAll(sep, '/');
      return { path: `../${shippedPath(source)}`, external: true };
    });
  },
};

const stageShell = (target: string) =>
  build({
    entryPoints: [join(APP, 'desktop/main.ts'), join(APP, 'desktop/mac-install.ts')],
    outdir: join(target, 'desktop'),
    absWorkingDir: ROOT,
    bundle: true,
    packages: 'external',
    platform: 'node',
    format: 'esm',
    charset: 'utf8',
    plugins: [keepServerOutside],
  });

function stagePages(target: string): void {
  const filter = (path: string) => !/\.(ts|map|tmp)$|tsconfig\.json$/.test(path);
  for (const source of [join(APP, 'public'), join(ROOT, 'build/pages')]) {
    cpSync(source, join(target, 'public'), { recursive: true, filter });
  }
}

export async function stageApp(target = STAGED_APP): Promise<string> {
  rmSync(target, { recursive: true, force: true });
  const { name, version, description, type } = manifest;
  const shipped = { name, productName: 'Velmora', version, description, author: 'Morvantine', type };
  write(
    join(target, 'package.json'),
    JSON.stringify({ ...shipped, main: 'desktop/main.js', dependencies }, null, 2),
  );
  await Promise.all([stageServer(target), stageShell(target)]);
  stagePages(target);
  cpSync(join(ROOT, 'NOTICES.md'), join(target, 'NOTICES.md'));
  return target;
}

/** A second start only raises the first one's window, and must not take the pages from under a running show. */
export async function stageUnlessRunning(port: number, target = STAGED_APP): Promise<string> {
  return existsSync(target) && (await holderOf(port)) === 'velmora' ? target : stageApp(target);
}

if (import.meta.main) console.log(`App staged in ${relative(process.cwd(), await stageApp())}`);
