/*
 * Turns loosely typed rule fields into normalised trigger_rules rows and reads them back, plain or
 * joined with their clip, channel and sound. create and update both pass through columnsOf, which
 * settles the name, the action and the number ranges, so a row has the same shape whichever of
 * them wrote it. create lays the given fields over a default, update lays them over the stored
 * row. setEnabled and markTriggered each write a single column and bypass columnsOf.
 */
import {
  clampCooldown,
  clampGiayObs,
  clampVolume,
  denMsAm,
  msAm,
  msFadeAm,
  readNumber,
} from '../../common/numbers.ts';
import { chuanNguoiChoi } from '../../common/player-filter.ts';
import type { EnabledRule, Flag, ListedRule, RuleAction, TriggerRule } from '../../types/rows.ts';
import type { SqlRecord, SqlValue } from './database.ts';
import { db } from './db.ts';
import { smallestFreeName } from './free-name.ts';
import { assignments, given } from './record.ts';

export const HANH_DONG: readonly RuleAction[] = ['video', 'obs_canh', 'am_thanh'];

/** What a rule is made of, as routes and settings files bring it; every value is normalised here. */
export type RuleFields = { [Column in keyof TriggerRule]?: unknown };

const TIEN_TO_TU_DAT = 'hieuung';

/**
 * The aliases video, channel and sound exist only in JOINS, so a query that uses this list needs
 * both.
 */
const LINKED = `
  video.filename AS video_filename, video.original_name AS video_original_name,
  video.display_name AS video_display_name, channel.slug AS channel_slug,
  sound.filename AS sound_filename, sound.original_name AS sound_original_name,
  sound.display_name AS sound_display_name
`;
/**
 * LEFT JOIN keeps a rule whose clip, channel or sound is NULL; its linked columns then come back
 * as null.
 */
const JOINS = `
  FROM trigger_rules rule
  LEFT JOIN videos video ON video.id = rule.video_id
  LEFT JOIN overlay_channels channel ON channel.id = rule.channel_id
  LEFT JOIN sounds sound ON sound.id = rule.sound_id
`;

// These two run for every live event, so they are prepared once.
const listEnabledQuery = db.prepare<EnabledRule>(
  `SELECT rule.*, ${LINKED} ${JOINS} WHERE rule.enabled = 1 ORDER BY rule.id`,
);
const markTriggeredQuery = db.prepare(
  "UPDATE trigger_rules SET last_triggered_at = datetime('now') WHERE id = ?",
);

/**
 * Tests for null and undefined only, so 0 becomes '0' and an empty string stays empty.
 */
const textOrNull = (value: unknown): string | null =>
  value === undefined || value === null ? null : String(value);

const toFlag = (value: unknown): Flag => (value ? 1 : 0);

/**
 * An unknown or missing action becomes 'video'.
 */
const hanhDongHopLe = (value: unknown): RuleAction => HANH_DONG.find(action => action === value) ?? 'video';

/** A name that no other rule has, without regard to case; never empty. */
function tenLuatDuyNhat(wanted: unknown, ownId: number | null): string {
  // The rule's own row is left out, otherwise an update that keeps the name would clash with
  // itself. A new rule passes null and is compared with all named rules.
  const others = db
    .prepare<{ id: number; name: string | null }>('SELECT id, name FROM trigger_rules')
    .all()
    .filter(({ id, name }) => name && id !== ownId);
  const taken = new Set(others.map(({ name }) => name!.trim().toLowerCase()));
  const name = (textOrNull(wanted) ?? '').trim();
  if (name === '') return smallestFreeName(TIEN_TO_TU_DAT, taken);
  return taken.has(name.toLowerCase()) ? smallestFreeName(`${name} `, taken, 2) : name;
}

/** Each action keeps only its own fields, so a scene rule never holds the clip that it once played. */
function actionColumns(fields: RuleFields): SqlRecord {
  const action = hanhDongHopLe(fields.hanh_dong);
  const isVideo = action === 'video';
  const isScene = action === 'obs_canh';
  const isSound = action === 'am_thanh';
  // Columns of the other actions are written as NULL or 0 rather than omitted. When update turns a
  // video rule into 'am_thanh', the merged fields still carry the old video_id, and this is what
  // clears it.
  return {
    hanh_dong: action,
    video_id: isVideo ? ((fields.video_id ?? null) as SqlValue) : null,
    channel_id: isVideo ? ((fields.channel_id ?? null) as SqlValue) : null,
    obs_canh: (isScene && textOrNull(fields.obs_canh)?.trim()) || null,
    obs_giay: isScene ? clampGiayObs(fields.obs_giay) : 0,
    sound_id: (isSound && readNumber(fields.sound_id)) || null,
    am_tu_ms: isSound ? msAm(fields.am_tu_ms) : 0,
    am_den_ms: isSound ? denMsAm(fields.am_den_ms, fields.am_tu_ms) : null,
  };
}

const columnsOf = (fields: RuleFields, ownId: number | null): SqlRecord => ({
  name: tenLuatDuyNhat(fields.name, ownId),
  event_type: textOrNull(fields.event_type),
  event_value: textOrNull(fields.event_value),
  ...actionColumns(fields),
  am_fade_vao_ms: msFadeAm(fields.am_fade_vao_ms),
  am_fade_ra_ms: msFadeAm(fields.am_fade_ra_ms),
  repeat_combo: toFlag(fields.repeat_combo),
  nguoi_choi: chuanNguoiChoi(fields.nguoi_choi) ?? '',
  cooldown_seconds: clampCooldown(fields.cooldown_seconds),
  volume: clampVolume(fields.volume),
  enabled: toFlag(fields.enabled),
});

/** The automatic rules. */
export const triggerRules = {
  list: (): ListedRule[] =>
    db
      .prepare<ListedRule>(
        `SELECT rule.*, ${LINKED}, channel.name AS channel_name ${JOINS} ORDER BY rule.created_at DESC, rule.id DESC`,
      )
      .all(),

  listEnabled: (): EnabledRule[] => listEnabledQuery.all(),

  get: (id: number | string): TriggerRule | undefined =>
    db.prepare<TriggerRule>('SELECT * FROM trigger_rules WHERE id = ?').get(id),

  /** A new rule is on unless the caller says otherwise. */
  create(fields: RuleFields): TriggerRule {
    // The default stands first in the spread, so a given enabled: false replaces it.
    const columns = columnsOf({ enabled: true, ...given(fields) }, null);
    // Column list and named placeholders come from the same keys, so they cannot drift apart when
    // columnsOf gains a field.
    const names = Object.keys(columns);
    const { lastInsertRowid } = db
      .prepare(
        `INSERT INTO trigger_rules (${names.join(', ')}) VALUES (${names.map(name => `:${name}`).join(', ')})`,
      )
      .run(columns);
    return triggerRules.get(lastInsertRowid)!;
  },

  /** A field that is not given keeps its stored value. */
  update(id: number | string, fields: RuleFields): TriggerRule | null {
    const stored = triggerRules.get(id);
    if (!stored) return null;
    // Passes stored.id, not id: the name check compares with !==, so a caller's '7' would not
    // match the row's 7 and the rule would be renamed for clashing with itself.
    const columns = columnsOf({ ...stored, ...given(fields) }, stored.id);
    db.prepare(`UPDATE trigger_rules SET ${assignments(Object.keys(columns))} WHERE id = :id`).run({
      ...columns,
      id: stored.id,
    });
    return triggerRules.get(id)!;
  },

  setEnabled(id: number | string, enabled: unknown): TriggerRule | undefined {
    db.prepare('UPDATE trigger_rules SET enabled = ? WHERE id = ?').run(toFlag(enabled), id);
    return triggerRules.get(id);
  },

  delete(id: number | string): void {
    db.prepare('DELETE FROM trigger_rules WHERE id = ?').run(id);
  },

  markTriggered(id: number | string): void {
    markTriggeredQuery.run(id);
  },
};
