import { readUsername } from '../../common/tiktok-id.ts';
import { settings } from '../store/index.ts';

/** Whose LIVE was read last; an older version may have stored a whole link. */
export const savedUsername = (): string => readUsername(settings.get('tiktok_username') ?? '') ?? '';
