// What the patch channel keeps on disk: the package that waits, the one that is applied, and its state.
import { randomBytes } from 'node:crypto';
import { existsSync, globSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { asFields } from '../../common/fields.ts';
import { ghiThay } from '../ghi-thay.ts';
import type { VerifiedPatch } from './goi-va.ts';

export interface PatchChannelState {
  /** The package on trial: whether the last start became healthy, and how many before it did not. */
  dangThu?: { phienBan: string; soVa: number; on: boolean; lanChet?: number } | null;
  /** The blocked numbers, by version. */
  biChan?: Record<string, number[]>;
}

export const remove = (path: string): void => rmSync(path, { recursive: true, force: true });

export class PatchFolder {
  readonly pending: string;
  readonly applied: string;
  readonly appliedEnvelope: string;
  private readonly root: string;
  private readonly stateFile: string;

  constructor(root: string) {
    this.root = root;
    this.pending = join(root, 'cho.json');
    this.applied = join(root, 'dang-dung');
    this.appliedEnvelope = join(this.applied, 'goi.json');
    this.stateFile = join(root, 'trang-thai.json');
  }

  /** Makes the folder, and clears what an interrupted install has left in it. */
  prepare(): void {
    mkdirSync(this.root, { recursive: true });
    for (const name of globSync('moi-*', { cwd: this.root })) remove(join(this.root, name));
  }

  /** The applied folder then holds the package's files and nothing else. */
  caiGoi(envelope: Buffer, { tep }: VerifiedPatch): void {
    const fresh = join(this.root, `moi-${randomBytes(3).toString('hex')}`);
    for (const { duong, noiDung } of [...tep, { duong: 'goi.json', noiDung: envelope }]) {
      mkdirSync(dirname(join(fresh, duong)), { recursive: true });
      writeFileSync(join(fresh, duong), noiDung, { flush: true });
    }
    remove(this.applied);
    renameSync(fresh, this.applied);
  }

  readState(): PatchChannelState {
    try {
      return existsSync(this.stateFile) ? asFields(JSON.parse(readFileSync(this.stateFile, 'utf8'))) : {};
    } catch {
      return {}; // nothing on trial and nothing blocked
    }
  }

  writeState(change: PatchChannelState): void {
    ghiThay(this.stateFile, JSON.stringify({ biChan: {}, ...this.readState(), ...change }, null, 1));
  }
}
