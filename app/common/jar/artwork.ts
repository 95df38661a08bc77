// The addresses of the jar's pictures: the painted skins, the game's figures, and designs of the streamer's own.
import type { JarGameLevel, JarSkin } from '../../types/jar.ts';

export type PaintedSkin = Exclude<JarSkin, 'custom'>;

export const skinUrl = (skin: PaintedSkin): string => `/likeboard/jar-3d/assets/jar-${skin}.png`;

export function gameArtOf(tier: JarGameLevel) {
  const url = (name: string) => `/likeboard/tro-choi/gap/${name}.webp`;
  return {
    station: url(`tram-${tier}`),
    openClaw: url(`gap-${tier}-mo`),
    closedClaw: url(`gap-${tier}-dong`),
    aircraft: url(`bay-${tier}`),
  };
}

export const ARTWORK_FOLDER_URL = '/hu-qua-ai/anh';

/** Whether this is the id of a design. It becomes a file name, so nothing else may pass. */
export const hopLe = (id: string): boolean => /^[0-9a-f-]{36}$/i.test(id);

export const artworkUrl = (id: string): string => `${ARTWORK_FOLDER_URL}/${id}.png`;

export const isArtworkUrl = (url: unknown): url is string =>
  typeof url === 'string' && /^\/hu-qua-ai\/anh\/[0-9a-f-]{36}\.png$/i.test(url);
