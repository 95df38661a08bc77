// One file from a form, written straight into the uploads folder while it arrives. A refused or broken-off
// upload leaves nothing behind.
import { join } from 'node:path';
import type { Request, RequestHandler } from 'express';
import multer, { MulterError } from 'multer';
import { messageOf } from '../../common/message-of.ts';
import { normalizeFilename } from './file-names.ts';
import { isDiskFailure } from './full-disk.ts';
import { UserError } from './http.ts';
import { ensureDir, UPLOADS_DIR } from './paths.ts';

export interface UploadRules {
  /** The form field that holds the file. */
  field: string;
  maxMegabytes: number;
  accepts(file: { mimetype: string; originalname: string }): boolean;
  /** What the user reads when the file is of the wrong kind. */
  refusal: string;
  storedName(originalName: string): string;
}

export const uploadPath = (filename: string): string => join(UPLOADS_DIR, filename);

/** Puts the stored file into `req.file`, its original name repaired, and the form's texts into `req.body`. */
export function receiveFile(rules: UploadRules): RequestHandler {
  const parser = multer({
    storage: multer.diskStorage({
      destination: UPLOADS_DIR,
      filename: (_req, file, done) => done(null, rules.storedName(file.originalname)),
    }),
    limits: { files: 1, fileSize: rules.maxMegabytes * 1024 * 1024 },
    fileFilter(_req, file, done) {
      file.originalname = normalizeFilename(file.originalname);
      if (rules.accepts(file)) done(null, true);
      else done(new UserError(400, rules.refusal));
    },
  }).single(rules.field);
  return (req, res, next) => {
    ensureDir(UPLOADS_DIR); // somebody may have tidied it away since the start
    parser(req, res, (error?: unknown) =>
      next(error && (isDiskFailure(error) ? error : new UserError(400, refusalText(error, rules)))),
    );
  };
}

function refusalText(error: unknown, { maxMegabytes }: UploadRules): string {
  const isTooLarge = error instanceof MulterError && error.code === 'LIMIT_FILE_SIZE';
  return isTooLarge ? `File quá lớn (tối đa ${maxMegabytes}MB)` : messageOf(error) || 'Tải lên thất bại';
}

/** The file that the form brought. */
export function fileOf(req: Request, missing: string): Express.Multer.File {
  if (!req.file) throw new UserError(400, missing);
  return req.file;
}
