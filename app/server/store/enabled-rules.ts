// The enabled rules as the rule engine works with them. Every gift asks for them, and reading a thousand
// takes many times longer than choosing among them, so they are kept until something they show changes.
import type { EnabledRule } from '../../types/rows.ts';
import { db } from './db.ts';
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

// The database itself notes every change, whichever code makes it. The mark is random and not a count, so
// that no later change can repeat the mark of one that was rolled back.
db.exec('CREATE TEMP TABLE rule_changes AS SELECT hex(randomblob(8)) AS mark');
for (const [index, change] of CHANGES.entries()) {
  db.exec(`CREATE TEMP TRIGGER rule_change_${index} AFTER ${change}
    BEGIN UPDATE rule_changes SET mark = hex(randomblob(8)); END`);
}

const markQuery = db.prepare<{ mark: string }>('SELECT mark FROM rule_changes');
/** Changes when another process has written to the file. */
const otherWritersQuery = db.prepare<{ data_version: number }>('PRAGMA data_version');

let kept: { version: string; rules: EnabledRule[] } | null = null;

/** In rising id order, as the database holds them now. */
export function enabledRules(): readonly EnabledRule[] {
  const version = `${markQuery.get()?.mark} ${otherWritersQuery.get()?.data_version}`;
  // Copies, since fields of the database's own rows are slow to read, and every event reads them all.
  if (kept?.version !== version)
    kept = { version, rules: triggerRules.listEnabled().map(rule => ({ ...rule })) };
  return kept.rules;
}
