import { timO } from '../../../common/layers/cells.ts';
import type { GiftCell, GiftList, OverlayLayoutConfig, Patch } from '../../../types/layers.ts';
import type { LayoutStore } from '../frame/layout-store.ts';

/** Null when the save failed, or there was nothing to save. */
type Saved = Promise<OverlayLayoutConfig | null>;

/** Changes of the gift lists. */
export class ListEdits {
  private readonly store: LayoutStore;

  constructor(store: LayoutStore) {
    this.store = store;
  }

  luuDs(change: (lists: readonly GiftList[]) => Patch<GiftList>[] | undefined): Saved {
    return this.store.luu(config => {
      const danhSach = change(config.danhSach);
      return danhSach && { danhSach };
    });
  }

  /** `change` gives the fields that change, and leaves the list that it is given as it is. */
  suaDs(id: string | null, change: (list: GiftList) => Patch<GiftList> | undefined): Saved {
    return this.luuDs(lists => {
      const list = lists.find(other => other.id === id);
      const fields = list && change(list);
      return fields && withFields(lists, list, fields);
    });
  }

  suaO(id: string | null, fields: Partial<GiftCell>): Saved {
    return this.luuDs(lists => {
      const found = timO(lists, id);
      if (!found) return undefined;
      const o = found.list.o.map(cell => (cell === found.cell ? { ...cell, ...fields } : cell));
      return withFields(lists, found.list, { o });
    });
  }
}

const withFields = (
  lists: readonly GiftList[],
  changed: GiftList,
  fields: Patch<GiftList>,
): Patch<GiftList>[] => lists.map(list => (list === changed ? { ...list, ...fields } : list));
