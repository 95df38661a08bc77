/*
 * Checks the Mac settings of the installer with and without a certificate, including the
 * entitlements file they name.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';
import { installerConfiguration } from '../../scripts/desktop/installer-configuration.ts';

test('a Mac build is always signed, by whoever builds it, and may ask System Events to hide Chrome', () => {
  const [own, bought] = [false, true].map(hasCertificate => installerConfiguration(hasCertificate).mac);
  // The identity '-' asks for an ad-hoc signature, which needs no certificate.
  assert.deepEqual([own?.identity, bought?.identity], ['-', undefined]);
  assert.match(own!.extendInfo.NSAppleEventsUsageDescription, /Chrome/);
  assert.match(readFileSync(own!.entitlements, 'utf8'), /automation\.apple-events<\/key>\s*<true\/>/);
});
