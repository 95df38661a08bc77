import { registerHooks } from 'node:module';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { VerifiedPatch } from './goi-va.ts';

/**
 * From now on the server's patched modules load from the verified bytes, under the address of the base file:
 * what they import, and every path that they derive from their place, stays the base build's.
 */
export function caiMoc(projectRoot: string, { tep }: VerifiedPatch): void {
  const sources = new Map(
    tep
      .filter(({ duong }) => duong.startsWith('server/'))
      .map(({ duong, noiDung }) => [
        pathToFileURL(join(projectRoot, duong)).href,
        new TextDecoder().decode(noiDung),
      ]),
  );
  registerHooks({
    // A module that the patch adds is not on disk.
    resolve(specifier, context, next) {
      const url = specifier.startsWith('.') && URL.parse(specifier, context.parentURL)?.href;
      return url && sources.has(url) ? { url, shortCircuit: true } : next(specifier, context);
    },
    load(url, context, next) {
      const source = sources.get(url);
      if (source === undefined) return next(url, context);
      return { format: /\.json$/i.test(url) ? 'json' : 'module', source, shortCircuit: true };
    },
  });
}
