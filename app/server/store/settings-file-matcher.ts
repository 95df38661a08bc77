import { asFields } from '../../common/fields.ts';
import { sounds } from './sounds.ts';
import { videos } from './videos.ts';

interface FileRow {
  id: number;
  filename: string;
  original_name: string;
}

type FindFile = (ref: unknown) => number | null;

/** Looks for the stored name first: two files may share an original name, and then the newest is meant. */
function finder(newestFirst: FileRow[]): FindFile {
  const byFilename = new Map(newestFirst.map(({ filename, id }) => [filename, id]));
  const byOriginalName = new Map(newestFirst.toReversed().map(row => [row.original_name, row.id]));
  return ref => {
    const { filename, originalName } = asFields(ref);
    return byFilename.get(filename as string) ?? byOriginalName.get(originalName as string) ?? null;
  };
}

/** Ties a document's references to the files of this machine, and keeps the names of those that it lacks. */
export class FileMatcher {
  /** Original names, in the order in which they were asked for. */
  readonly missing = new Set<string>();
  private readonly findVideo = finder(videos.list());
  private readonly findSound = finder(sounds.list());

  videoId(ref: unknown): number | null {
    return this.noted(this.findVideo(ref), ref);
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
