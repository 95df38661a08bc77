// What electron-builder is told.
import { resolve } from 'node:path';
import { MAKER_DOWNLOADS_URL } from '../../app/common/cloud/addresses.ts';
import { APP_ID } from '../../app/desktop/app-id.ts';
import manifest from '../../package.json' with { type: 'json' };

const ROOT = resolve(import.meta.dirname, '../..');

export const installerConfiguration = (hasMacCertificate: boolean) => ({
  appId: APP_ID,
  electronVersion: manifest.devDependencies.electron,
  // What ships is the tree that was tested, and users can drop honour frames into it.
  asar: false,
  npmRebuild: false,
  icon: resolve(ROOT, 'installer/icon.png'),
  directories: { output: resolve(ROOT, 'build/installers') },
  publish: { provider: 'generic', url: MAKER_DOWNLOADS_URL, channel: 'latest' },
  win: { target: 'nsis' },
  nsis: { oneClick: true, perMachine: false },
  mac: {
    target: ['dmg', 'zip'],
    category: 'public.app-category.video',
    // Without any signature, Macs with Apple's processors call the app damaged.
    ...(!hasMacCertificate && { identity: '-' }),
    entitlements: resolve(ROOT, 'installer/entitlements.plist'),
    extendInfo: {
      NSAppleEventsUsageDescription: 'Velmora dùng System Events để ẩn và hiện cửa sổ Chrome đọc phòng LIVE.',
    },
  },
});
