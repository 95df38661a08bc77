// The overlays on which the tiles play: their addresses for OBS, adding and deleting.
import type { OverlayChannel } from '../../../types/rows.ts';
import { type ApiOptions, callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { OverlayRows } from '../../shared/lib/overlay-rows.ts';
import { Deck } from './shared-deck.ts';

const QUESTION = 'Xoá overlay này? Ô nào đang dùng nó sẽ chuyển sang overlay đầu tiên còn lại.';

const openTwice = (
  windows: string,
) => `Cùng một overlay đang mở ở nhiều nơi. Mỗi video phát bấy nhiêu lần, hình và tiếng chồng lên nhau.

${windows}

Hai OBS = một Browser Source bị nhân đôi (hoặc nằm ở hai cảnh, OBS giữ nguồn sống cả ở cảnh đang ẩn — bật 'Shutdown source when not visible').`;

/** Gives the way to read and draw the list. */
export function startOverlays(list: HTMLElement, addButton: HTMLElement): () => Promise<void> {
  const rows = new OverlayRows(Deck.socket, {
    remove: channel => void remove(channel),
    openTwiceText: openTwice,
  });
  const load = async () => {
    await Deck.loadChannels();
    rows.draw(list, Deck.state.channels);
  };
  /** After a deletion the server has moved tiles to another overlay. */
  const reload = () =>
    load()
      .then(Deck.loadSlots)
      .catch(error => console.error(error));

  const change = async (path: string, request: ApiOptions) => {
    const reply = await callApi(path, request);
    if (reply.ok) await reload();
    else thongBao(reply.error);
  };
  const remove = async ({ id }: OverlayChannel) => {
    if (await Deck.confirmDialog(QUESTION, 'Xoá'))
      await change(`/api/channels/${id}`, { method: 'DELETE', fallback: 'Không xoá được' });
  };
  addButton.onclick = async () => {
    const name = await Deck.promptDialog('Tên overlay mới:', `Video ${Deck.state.channels.length + 1}`);
    if (name)
      await change('/api/channels', { body: { name, kind: 'deck' }, fallback: 'Không thêm được overlay' });
  };
  // No message tells of an overlay that another window has added.
  window.addEventListener('focus', () => void load().catch(error => console.error(error)));
  return load;
}
