/*
 * Compares what enabledRules() gives with a direct triggerRules.listEnabled() after changes that
 * reach the database in different ways: the store's methods, plain SQL, a rollback and a second
 * connection. It ends with the reverse case, a write after which the very same list must come
 * back.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { test } from 'node:test';
import { DATA_DIR } from '../../../app/server/core/paths.ts';
import { enabledRules } from '../../../app/server/store/enabled-rules.ts';
import { db, overlayChannels, sounds, triggerRules, videos } from '../../../app/server/store/index.ts';
import { until } from '../../support/until.ts';

test('the rules at hand are always those of the database, and are read again only after a change', async () => {
  const video = videos.create({ filename: 'a.webm', original_name: 'a.webm' });
  const sound = sounds.create({ filename: 'a.mp3', original_name: 'a.mp3' });
  const channel = overlayChannels.create('Hai');
  const { id } = triggerRules.create({ event_type: 'follow', video_id: video.id, channel_id: channel.id });
  triggerRules.create({ event_type: 'share', hanh_dong: 'am_thanh', sound_id: sound.id });
  // The list is read while the rule is switched off, so a list remembered from inside the
  // transaction would outlive the rollback and lack a rule that is still on.
  const switchOffAndFail = db.transaction(() => {
    triggerRules.setEnabled(id, false);
    enabledRules();
    throw new Error('rolled back');
  });
  const otherProcess = new DatabaseSync(join(DATA_DIR, 'app.db'));

  const changes: [string, () => void][] = [
    ['a rule is edited', () => triggerRules.update(id, { volume: 5 })],
    ['a clip is renamed', () => videos.rename(video.id, 'Rain')],
    ['a sound goes, its rule stays', () => sounds.delete(sound.id)],
    ['a channel goes', () => db.prepare('DELETE FROM overlay_channels WHERE id = ?').run(channel.id)],
    ['a change is rolled back', () => assert.throws(switchOffAndFail)],
    ['a clip goes with its rule', () => videos.delete(video.id)],
  ];
  for (const [name, change] of changes) {
    // Reading first puts a list at hand; without it a stale one could not show up after the
    // change.
    enabledRules();
    change();
    assert.deepEqual(enabledRules(), triggerRules.listEnabled(), name);
  }

  otherProcess.exec('UPDATE trigger_rules SET volume = 6');
  otherProcess.close();
  // The share rule is still there, since only its sound was deleted. With no rule left, every()
  // would pass on an empty list.
  await until(() => enabledRules().every(rule => rule.volume === 6));

  const kept = enabledRules();
  triggerRules.markTriggered(kept[0]!.id);
  // Strict equality of arrays asks for the same object, so markTriggered must not lead to a new
  // read.
  assert.equal(enabledRules(), kept);
});
