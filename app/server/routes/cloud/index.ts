// Pages never talk to the cloud service: they ask here, and only the server holds the device token.
import { Router } from 'express';
import type { StoreDownload } from '../../../types/cloud.ts';
import type { Cloud } from '../../cloud/client.ts';
import { type ClipPool, EffectStore } from '../../cloud/effect-store.ts';
import type { PartnerCai } from '../../cloud/partner-cai.ts';
import type { EventChannel } from '../../core/event-channel.ts';
import { bodyOf, goesOnAlone, UserError } from '../../core/http.ts';
import { accountRoutes } from './account.ts';
import { backupRoutes } from './backups.ts';
import { sendCloudError, sendShopError } from './failures.ts';
import { partnerRoutes } from './partners.ts';

export interface CloudRouterOptions {
  cloud: Cloud;
  partnerCai: PartnerCai;
  vaoPhong?: ClipPool;
}

/**
 * The product is looked up by its id first, and a product that is gone gives 404. The two steps
 * fail differently: a failed lookup ends as 401 or 502, while a failed download keeps the
 * service's own 4xx, so a 403 from it stays 403 with its fields.
 */
async function download(store: EffectStore, id: string): Promise<StoreDownload> {
  const product = await store.find(id).catch(sendCloudError);
  if (!product) throw new UserError(404, 'Hiệu ứng này không còn trong kho.');
  return store.download(product).catch(sendShopError);
}

function storeRoutes(store: EffectStore): Router {
  return Router()
    .get('/cua-hang', async (req, res) => res.json(await store.list(req.query.kho).catch(sendCloudError)))
    .post('/cua-hang/tai-ve', async (req, res) => {
      // Started without await, so that the same promise can either be left running or be awaited
      // below.
      const work = download(store, String(bodyOf(req).id));
      // The 202 has an empty body: it says only that the download has begun, not how it ends.
      if (goesOnAlone(req, work)) return void res.status(202).json({});
      const result = await work;
      // A clip that was there already gives 200, a newly fetched one 201.
      res.status(result.daCoSan ? 200 : 201).json(result);
    });
}

export function createCloudRouter(
  io: Pick<EventChannel, 'emit'>,
  { cloud, partnerCai, vaoPhong }: CloudRouterOptions,
): Router {
  return Router().use(
    accountRoutes(cloud, partnerCai),
    backupRoutes(cloud, io),
    partnerRoutes(cloud, partnerCai),
    storeRoutes(new EffectStore({ cloud, io, vaoPhong })),
  );
}
