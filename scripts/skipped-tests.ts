// The test files that cannot run here, because they drive a program that is missing.
import { basename, dirname, normalize } from 'node:path';
import { build } from 'esbuild';
import { type Program, packagesOf } from './programs.ts';

/** Each skipped file with the programs that it lacks. */
export type Skipped = Map<string, Program[]>;

export async function skippedTests(files: string[], missing: Program[]): Promise<Skipped> {
  // Whatever a test reaches by its imports is an input of its bundle.
  const { metafile } = await build({
    entryPoints: files,
    platform: 'node',
    format: 'esm',
    packages: 'external',
    bundle: true,
    metafile: true,
    write: false,
    outdir: 'build',
  });
  const lacking = Object.values(metafile.outputs).map(({ entryPoint = '', inputs }) => {
    const programs = missing.filter(({ drivers }) => drivers.some(driver => driver in inputs));
    return [normalize(entryPoint), programs] as const;
  });
  return new Map(lacking.filter(([, programs]) => programs.length > 0));
}

/** What was skipped, a line for each folder, and how to get the programs. */
export function reportOf(skipped: Skipped): string {
  const folders = Map.groupBy(skipped.keys(), file => dirname(file));
  const programs = [...new Set([...skipped.values()].flat())];
  const packages = packagesOf(programs);
  return [
    `Skipped ${skipped.size} test files:`,
    ...[...folders].map(([folder, files]) => {
      const names = files.map(file => basename(file, '.test.ts'));
      return `  ${folder}: ${names.join(', ')}`;
    }),
    'They drive programs that are missing here:',
    ...programs.map(({ name, advice }) => `  ${name}: ${advice}`),
    ...(packages.length > 0 ? [`On Debian: apt-get install ${packages.join(' ')}`] : []),
  ].join('\n');
}
