// The room-entry configuration names clips by their ids, which mean other clips on another machine.
import { asFields, asList, type Fields } from '../../common/fields.ts';

/** The id of every clip that the configuration names. */
export function clipsOfRoomEntry(config: unknown): number[] {
  const { quyTac, kho } = asFields(config);
  const ids = [...asList(quyTac).map(rule => asFields(rule)['videoId']), ...asList(kho)];
  return [...new Set(ids)].filter(id => typeof id === 'number');
}

/** The configuration with this machine's ids; a clip that is not here goes out of the rules and the pool. */
export function withOwnClips(config: Fields, ownId: (id: unknown) => number | null): Fields {
  const next = { ...config };
  if (Array.isArray(config['quyTac'])) {
    next['quyTac'] = config['quyTac'].map(entry => {
      const rule = asFields(entry);
      return 'videoId' in rule ? { ...rule, videoId: ownId(rule['videoId']) } : entry;
    });
  }
  if (Array.isArray(config['kho'])) next['kho'] = config['kho'].map(ownId).filter(id => id !== null);
  return next;
}
