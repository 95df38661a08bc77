import { Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import { EXPORT_PARTS, exportFileName } from '../../common/settings-file.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { UserError } from '../core/http.ts';
import { buildExport } from '../store/settings-file.ts';
import { applyImport, previewImport, validate } from '../store/settings-file-import.ts';

function chosenParts(query: unknown) {
  const names = String(query ?? '')
    .split(',')
    .map(name => name.trim());
  const known = [...new Set(names)].flatMap(name => EXPORT_PARTS.find(part => part === name) ?? []);
  return known.length > 0 ? known : EXPORT_PARTS;
}

function readDocument(body: unknown): Fields {
  const refusal = validate(body);
  if (refusal) throw new UserError(400, refusal);
  return body as Fields;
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
    const document = readDocument(req.body);
    try {
      res.json(applyImport(document, io));
    } catch (error) {
      throw new UserError(500, `Nhập thất bại: ${messageOf(error)}`);
    }
  });

  return router;
}
