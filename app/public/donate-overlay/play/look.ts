/*
 * Merges two layers of settings, what the server's packages carry and what a setup page is
 * drafting, into the values that card, ticker and sound read. Each package is folded into the
 * saved layer by take(), while Show writes drafts straight into `drafts`. The getters work out
 * their result at every read, draft first, so a draft set back to null uncovers the saved setting
 * and nothing has to be restored.
 */
import { cleanAmLuong, cleanCard } from '../../../common/donations/layout.ts';
import { congDucCua } from '../../../common/donations/merit.ts';
import type { Fields } from '../../../common/fields.ts';
import type {
  CardPlacement,
  DonatePlayback,
  MeritConfig,
  TickerPlacement,
  TickerRow,
} from '../../../types/donations.ts';

const PICTURE_THEMES = ['noel', 'hoangkim', 'nganha', 'anhdao', 'tet', 'chua'];

export const lopBo = (theme: string): string =>
  `tk-${theme}${PICTURE_THEMES.includes(theme) ? ' bo-anh' : ''}`;

interface Drafts {
  card?: CardPlacement | null;
  ticker?: TickerPlacement | null;
  bo?: string | null;
  congDuc?: Fields | null;
}

/** How the page looks and sounds: what the server has saved, under the unsaved drafts of a setup page. */
export class Look {
  readonly drafts: Drafts = {};
  rows: TickerRow[] = [];
  amLuong = cleanAmLuong();
  private saved: Drafts = {};
  private savedMerit: MeritConfig | undefined;

  /** A package that lacks a setting leaves it as it was. */
  take({ bo, card, ticker, top, amLuong, profile }: Partial<DonatePlayback>): void {
    // Only truthy values are spread in, so a null or an empty theme name cannot wipe out what an
    // earlier package set.
    this.saved = { ...this.saved, ...(bo && { bo }), ...(card && { card }), ...(ticker && { ticker }) };
    this.savedMerit = profile?.congDuc ?? this.savedMerit;
    this.amLuong = amLuong ?? this.amLuong;
    // Unlike the settings above, the rows are not kept: a package without a list empties the
    // ticker's ranking.
    this.rows = Array.isArray(top) ? top : [];
  }

  get boHienTai(): string {
    // With `||` an empty theme name also falls through to the next layer, where `??` would stop at
    // it.
    return this.drafts.bo || this.saved.bo || 'velmora';
  }

  get laChua(): boolean {
    return this.boHienTai === 'chua';
  }

  get card(): CardPlacement {
    return cleanCard(this.drafts.card ?? this.saved.card);
  }

  get ticker(): TickerPlacement | null {
    return this.drafts.ticker ?? this.saved.ticker ?? null;
  }

  get merit(): MeritConfig {
    return congDucCua(this.drafts.congDuc ?? this.savedMerit);
  }
}
