/*
 * Keeps copies of the app's settings with the cloud service: it makes, lists, previews, restores
 * and deletes them. An upload builds an export from the local settings store and pushes it.
 * Preview and restore share one fetch, which passes the downloaded config through readDocument
 * before either uses it. A failed call to the service ends in sendCloudError, which throws, so no
 * handler goes on without a reply.
 */
import { Router } from 'express';
import type { Fields } from '../../../common/fields.ts';
import { knownParts } from '../../../common/settings-file.ts';
import type { Cloud } from '../../cloud/client.ts';
import type { EventChannel } from '../../core/event-channel.ts';
import { bodyOf } from '../../core/http.ts';
import { buildExport } from '../../store/settings-file.ts';
import { previewImport } from '../../store/settings-file-import.ts';
import { importDocument, readDocument } from '../settings-io.ts';
import { sendCloudError } from './failures.ts';

async function upload(cloud: Cloud, { parts, note }: Fields) {
  // Anything but an array counts as an empty list of parts.
  const document = buildExport(knownParts(Array.isArray(parts) ? parts : []));
  const reply = await cloud.pushBackup(document, typeof note === 'string' ? note : undefined);
  return { ...reply, status: cloud.status() };
}

export function backupRoutes(cloud: Cloud, io: Pick<EventChannel, 'emit'>): Router {
  async function fetchChecked(id: string) {
    const { snapshot, config } = await cloud.fetchBackup(id).catch(sendCloudError);
    return { snapshot, document: readDocument(config) };
  }

  return Router()
    .post('/backup', async (req, res) => res.json(await upload(cloud, bodyOf(req)).catch(sendCloudError)))
    .get('/backups', async (_req, res) => res.json(await cloud.listBackups().catch(sendCloudError)))
    .get('/backups/:id', async (req, res) => {
      const { snapshot, document } = await fetchChecked(req.params.id);
      try {
        // A document that cannot be previewed is answered like a failure of the service, 502
        // unless the error carries needLogin.
        res.json({ snapshot, preview: previewImport(document) });
      } catch (error) {
        sendCloudError(error);
      }
    })
    .post('/backups/:id/restore', async (req, res) => {
      const { document } = await fetchChecked(req.params.id);
      res.json(importDocument(document, io, 'Khôi phục thất bại'));
    })
    .delete('/backups/:id', async (req, res) =>
      res.json(await cloud.deleteBackup(req.params.id).catch(sendCloudError)),
    );
}
