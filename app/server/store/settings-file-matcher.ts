import { statSync } from 'node:fs';
import { extname, join } from 'node:path';
import { asFields } from '../../common/fields.ts';
import { ALLOWED_AUDIO_EXTENSIONS, ALLOWED_VIDEO_EXTENSIONS } from '../core/file-names.ts';
import { UPLOADS_DIR } from '../core/paths.ts';
import { sounds } from './sounds.ts';
import { videos } from './videos.ts';

interface NewFile {
  filename: string;
  original_name: string;
}

interface Library {
  /** The newest first. */
  list(): (NewFile & { id: number })[];
  create(file: NewFile & { kho: string | null }): { id: number };
}

/** Stands in a preview for a row that only the import makes. */
const NOT_MADE_YET = -1;

/** A plain name, so that no document can point outside the folder. */
function liesInUploads(filename: unknown, endings: ReadonlySet<string>): filename is string {
  if (typeof filename !== 'string' || !/^[\p{L}\p{N}_][\p{L}\p{N}_ .()-]{0,200}$/u.test(filename))
    return false;
  if (!endings.has(extname(filename).toLowerCase())) return false;
  try {
    return statSync(join(UPLOADS_DIR, filename)).isFile();
  } catch {
    return false;
  }
}

type FindFile = (ref: unknown, kho?: string) => number | null;

/**
 * Looks for the stored name first, also that of a file that was copied from another machine and has no row here
 * yet: several files may share an original name such as "download.mp4", and then only the newest is found by it.
 */
function finder(library: Library, endings: ReadonlySet<string>, makesRows: boolean): FindFile {
  const rows = library.list();
  const byFilename = new Map(rows.map(({ filename, id }) => [filename, id]));
  const byOriginalName = new Map(rows.toReversed().map(row => [row.original_name, row.id]));
  return (ref, kho) => {
    const { filename, originalName } = asFields(ref);
    const known = byFilename.get(filename as string);
    if (known !== undefined) return known;
    if (!liesInUploads(filename, endings)) return byOriginalName.get(originalName as string) ?? null;
    const original_name = typeof originalName === 'string' && originalName ? originalName : filename;
    const id = makesRows ? library.create({ filename, original_name, kho: kho ?? null }).id : NOT_MADE_YET;
    byFilename.set(filename, id);
    return id;
  };
}

/** The sound of a clip may serve as a sound. */
const SOUND_ENDINGS = new Set([...ALLOWED_AUDIO_EXTENSIONS, ...ALLOWED_VIDEO_EXTENSIONS]);

/** Ties a document's references to the files of this machine, and keeps the names of those that it lacks. */
export class FileMatcher {
  /** Original names, in the order in which they were asked for. */
  readonly missing = new Set<string>();
  private readonly findVideo: FindFile;
  private readonly findSound: FindFile;

  constructor(purpose: 'preview' | 'import') {
    this.findVideo = finder(videos, ALLOWED_VIDEO_EXTENSIONS, purpose === 'import');
    this.findSound = finder(sounds, SOUND_ENDINGS, purpose === 'import');
  }

  /** `kho` is the private store in which a copied clip gets its row. */
  videoId(ref: unknown, kho?: string): number | null {
    return this.noted(this.findVideo(ref, kho), ref);
  }

  soundId(ref: unknown): number | null {
    return this.noted(this.findSound(ref), ref);
  }

  private noted(id: number | null, ref: unknown): number | null {
    const { originalName } = asFields(ref);
    if (id === null && typeof originalName === 'string') this.missing.add(originalName);
    return id;
  }
}
