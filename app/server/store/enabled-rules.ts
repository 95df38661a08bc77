// The enabled rules as the rule engine works with them. Every live event asks for them.
import type { EnabledRule } from '../../types/rows.ts';
import { db } from './db.ts';
import { copiesOf, kept } from './kept.ts';
import { triggerRules } from './trigger-rules.ts';

/** Whoever fires a rule also stamps the row at hand, so a stamp alone makes nobody read the rules again. */
const columns = db
  .prepare<{ name: string }>("SELECT name FROM pragma_table_info('trigger_rules')")
  .all()
  .map(({ name }) => name)
  .filter(name => name !== 'last_triggered_at');

const CHANGES = [
  'INSERT ON main.trigger_rules',
  'DELETE ON main.trigger_rules',
  `UPDATE OF ${columns.join(', ')} ON main.trigger_rules`,
  'UPDATE ON main.videos',
  'UPDATE ON main.sounds',
  'UPDATE ON main.overlay_channels',
  'DELETE ON main.overlay_channels',
  'DELETE ON main.sounds',
];

/** In rising id order, as the database holds them now. */
export const enabledRules: () => readonly EnabledRule[] = kept(CHANGES, () =>
  copiesOf(triggerRules.listEnabled()),
);
