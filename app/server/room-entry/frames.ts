import { globSync } from 'node:fs';
import { basename, join } from 'node:path';
import { APP_DIR } from '../core/paths.ts';

const THU_MUC_KHUNG = join(APP_DIR, 'public/vao-phong/khung');

/** The ids of the name frames on disk, sorted; none when their folder cannot be read. */
export const listFrames = (): string[] =>
  globSync('*.svga', { cwd: THU_MUC_KHUNG })
    .map(file => basename(file, '.svga'))
    .sort();
