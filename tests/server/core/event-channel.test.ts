/*
 * Checks which request headers let a page open the event channel, given a public address and a
 * proxy that is trusted or not.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import type { IncomingMessage } from 'node:http';
import { test } from 'node:test';

// Must be set before the module under test loads; a static import would run ahead of this line.
process.env['PUBLIC_URL'] = 'https://live.example/';
const { comesFromOwnPage } = await import('../../../app/server/core/event-channel.ts');

test('the event channel opens for pages of this server alone, also behind a proxy', () => {
  const host = '127.0.0.1:4000';
  const proxied = { host, 'x-forwarded-host': 'show.example' };
  // The port is part of an origin, so 4001 is foreign to 4000. The forwarded host counts where
  // trustProxy is true, and a missing Origin is let in.
  const cases: [headers: object, trustProxy: boolean, opens: boolean][] = [
    [{ host }, false, true],
    [{ host, origin: `http://${host}` }, false, true],
    [{ host, origin: 'https://live.example' }, false, true],
    [{ host, origin: 'http://127.0.0.1:4001' }, false, false],
    [{ host, origin: 'null' }, false, false],
    [{ ...proxied, origin: 'https://show.example' }, true, true],
    [{ ...proxied, origin: 'https://show.example' }, false, false],
  ];
  for (const [headers, trustProxy, opens] of cases) {
    assert.equal(
      comesFromOwnPage({ headers } as IncomingMessage, trustProxy),
      opens,
      JSON.stringify(headers),
    );
  }
});
