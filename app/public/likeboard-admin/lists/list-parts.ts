import type { GiftPickTarget } from '../../../types/layers-preview.ts';
import type { LayoutStore } from '../frame/layout-store.ts';
import type { Preview } from '../frame/preview.ts';
import type { Sections } from '../frame/sections.ts';
import type { ListEdits } from './list-edits.ts';

/** What the editing of gift lists works with, on the page and through the preview. */
export interface ListParts {
  store: LayoutStore;
  preview: Preview;
  sections: Sections;
  edits: ListEdits;
  moKhoQua(target: GiftPickTarget): void;
}
