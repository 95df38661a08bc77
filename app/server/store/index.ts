// The durable state of the system: one SQLite file, its tables as plain objects, and the settings.
export { CHANNEL_KINDS, SLUG_PREFIX } from './channel-kinds.ts';
export { db, memoryTables } from './db.ts';
export { deckSlots } from './deck-slots.ts';
export { gifts } from './gifts.ts';
export { overlayChannels } from './overlay-channels.ts';
export { remember } from './remember.ts';
export { docCongTac, docJson, settings } from './settings.ts';
export { soundSlots } from './sound-slots.ts';
export { sounds } from './sounds.ts';
export { HANH_DONG, triggerRules } from './trigger-rules.ts';
export { videos } from './videos.ts';
