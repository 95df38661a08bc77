/*
 * Sends three events through `fanOut` within one turn of the event loop, to show which handlers
 * run during the emit and which are put off.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { EventEmitter } from 'node:events';
import { test } from 'node:test';
import { setImmediate as settle } from 'node:timers/promises';
import { fanOut } from '../../../app/server/wiring/fan-out.ts';

test('effects start at once; the other modules meet the events of one frame in their order', async () => {
  const reader = new EventEmitter();
  const met: string[] = [];
  fanOut(reader, {
    atOnce: { event: { effect: ({ user }) => met.push(`effect ${user}`) } },
    inTurn: {
      event: { ledger: ({ user }) => met.push(`ledger ${user}`) },
      member: { entry: ({ ten }) => met.push(`entry ${ten}`) },
    },
  });
  reader.emit('event', { user: 'Lan' });
  reader.emit('member', { ten: 'Lan' });
  reader.emit('event', { user: 'Minh' });
  // Checked before any await, so only the immediate handlers can have run; `splice` also empties
  // the list for the second check.
  assert.deepEqual(met.splice(0), ['effect Lan', 'effect Minh']);
  await settle();
  assert.deepEqual(met, ['ledger Lan', 'entry Lan', 'ledger Minh']);
});
