/*
 * Sends the chosen parts of the settings as a JSON download and takes such a document back in.
 * Both import routes validate the body first; one then only asks for a preview, while the other
 * applies it and hands over the event channel to emit on. Validating and applying are separate
 * exported steps, and `importDocument` relies on its caller having done the first.
 */
import { Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import { exportFileName, knownParts } from '../../common/settings-file.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { isDiskFailure } from '../core/full-disk.ts';
import { UserError } from '../core/http.ts';
import { buildExport } from '../store/settings-file.ts';
import { applyImport, previewImport, validate } from '../store/settings-file-import.ts';

/**
 * `a, b` becomes `['a', 'b']`; a missing parameter arrives at `knownParts` as one empty name.
 */
const chosenParts = (query: unknown) =>
  knownParts(
    String(query ?? '')
      .split(',')
      .map(name => name.trim()),
  );

export function readDocument(body: unknown): Fields {
  const refusal = validate(body);
  if (refusal) throw new UserError(400, refusal);
  return body as Fields;
}

/** `failed` begins the sentence that the user reads when nothing could be taken in. */
export function importDocument(document: Fields, io: Pick<EventChannel, 'emit'>, failed: string) {
  try {
    return applyImport(document, io);
  } catch (error) {
    // A disk failure goes up unchanged, so that it is still recognisable to whoever handles it.
    if (isDiskFailure(error)) throw error;
    throw new UserError(500, `${failed}: ${messageOf(error)}`);
  }
}

export function createSettingsIoRouter(io: Pick<EventChannel, 'emit'>): Router {
  const router = Router();

  router.get('/export', (req, res) => {
    const parts = chosenParts(req.query['parts']);
    res.set('Content-Disposition', `attachment; filename="${exportFileName(parts, new Date())}"`);
    res.type('json').send(JSON.stringify(buildExport(parts), null, 2));
  });

  router.post('/import/preview', (req, res) => {
    res.json(previewImport(readDocument(req.body)));
  });

  router.post('/import', (req, res) => {
    res.json(importDocument(readDocument(req.body), io, 'Nhập thất bại'));
  });

  return router;
}
