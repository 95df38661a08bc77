// Builds the installer of the system that it runs on, into build/installers. Arguments go to electron-builder.
import { spawnSync } from 'node:child_process';
import { copyFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { installerConfiguration } from './installer-configuration.ts';
import { stageApp } from './stage.ts';

const ROOT = resolve(import.meta.dirname, '../..');
const PROJECT = join(ROOT, 'build/installer-app');

/** One that the release tool would find: in the environment, or in the user's keychain. */
function hasMacCertificate(): boolean {
  if (['CSC_LINK', 'CSC_NAME', 'CSC_KEYCHAIN'].some(name => process.env[name])) return true;
  const { stdout } = spawnSync('security', ['find-identity', '-v', '-p', 'codesigning'], {
    encoding: 'utf8',
  });
  return /[1-9]\d* valid identities found/.test(stdout ?? '');
}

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
writeFileSync(configurationFile, JSON.stringify(installerConfiguration(hasMacCertificate()), null, 2));
const builder = join(ROOT, 'installer/node_modules/electron-builder/cli.js');
run(process.execPath, [
  builder,
  '--config',
  configurationFile,
  '--publish',
  'never',
  ...process.argv.slice(2),
]);
