// Builds the installer of the system that it runs on, into build/installers. Arguments go to electron-builder.
import { spawnSync } from 'node:child_process';
import { copyFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { MAKER_DOWNLOADS_URL } from '../../app/common/cloud/addresses.ts';
import manifest from '../../package.json' with { type: 'json' };
import { stageApp } from './stage.ts';

const ROOT = resolve(import.meta.dirname, '../..');
const PROJECT = join(ROOT, 'build/installer-app');

const CONFIGURATION = {
  appId: 'com.morvantine.velmora',
  electronVersion: manifest.devDependencies.electron,
  // What ships is the tree that was tested, and users can drop honour frames into it.
  asar: false,
  npmRebuild: false,
  icon: join(ROOT, 'installer/icon.png'),
  directories: { output: join(ROOT, 'build/installers') },
  publish: { provider: 'generic', url: MAKER_DOWNLOADS_URL, channel: 'latest' },
  win: { target: 'nsis' },
  nsis: { oneClick: true, perMachine: false },
  mac: { target: ['dmg', 'zip'], category: 'public.app-category.video' },
};

function run(program: string, args: string[], shell = false): void {
  const { status } = spawnSync(program, args, { cwd: PROJECT, stdio: 'inherit', shell });
  if (status !== 0) process.exit(status ?? 1);
}

await stageApp(PROJECT);
// With the project's lock file the packages are those that the tests ran on; npm drops the others from it.
copyFileSync(join(ROOT, 'package-lock.json'), join(PROJECT, 'package-lock.json'));
run(
  'npm',
  ['install', '--omit=dev', '--ignore-scripts', '--no-audit', '--no-fund'],
  process.platform === 'win32',
);
const configurationFile = join(ROOT, 'build/electron-builder.json');
writeFileSync(configurationFile, JSON.stringify(CONFIGURATION, null, 2));
const builder = join(ROOT, 'installer/node_modules/electron-builder/cli.js');
run(process.execPath, [
  builder,
  '--config',
  configurationFile,
  '--publish',
  'never',
  ...process.argv.slice(2),
]);
