// The Mac command in a terminal of this system, with stand-ins for the two programs that only a Mac has.
import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type TestContext, test } from 'node:test';
import { findProgram } from '../../../scripts/programs.ts';
import { fillShellScript } from '../../../scripts/shell-script.ts';
import { PARTNER } from '../../stand-ins/cloud/accounts.ts';
import { FakeCloud } from '../../stand-ins/cloud/index.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { until } from '../../support/until.ts';

const SOURCE = readFileSync(new URL('../../../app/public/partner/cai-nhanh-mac.sh', import.meta.url), 'utf8');
/**
 * The password holds what a shell, a JSON writer or a trim would alter: outer spaces, both kinds
 * of quote, a backslash before n and a variable name. The service must receive it unchanged.
 */
const PASSWORD = ' mật "khẩu" \\n $HOME\' ';
const options = { skip: process.platform !== 'linux' && 'needs the terminal program of Linux' };

/**
 * Plays the part of osascript: it runs the last argument as JavaScript, hands it the whole
 * standard input through the few $ and ObjC calls set up here, and prints the value of its last
 * expression.
 */
const SCRIPT_RUNNER = `
  const same = value => value;
  const $ = {
    NSFileHandle: { fileHandleWithStandardInput: { readDataToEndOfFile: require('fs').readFileSync(0, 'utf8') } },
    NSString: { alloc: { initWithDataEncoding: same } },
  };
  console.log(require('vm').runInNewContext(process.argv.at(-1), { $, ObjC: { import: same, unwrap: same } }));`;

async function openMac(t: TestContext) {
  const service = await FakeCloud.start();
  t.after(() => service.stop());
  service.accounts.find(PARTNER)!.password = PASSWORD;
  const home = mkdtempSync(join(dataRoot, 'mac-'));
  const bin = join(home, 'bin');
  mkdirSync(bin);
  writeFileSync(join(home, 'runner.cjs'), SCRIPT_RUNNER);
  const programs = {
    osascript: `exec '${process.execPath}' "$HOME/runner.cjs" "$@"`,
    curl: `exec '${findProgram('curl')}' "$@"`,
    scutil: 'echo "Máy của Lan"',
  };
  // Each program first appends its arguments to one file in the home folder, so a test can look
  // there for secrets passed on a command line, and only then does its work.
  for (const [name, line] of Object.entries(programs))
    writeFileSync(join(bin, name), `#!/bin/sh\nprintf '%s\\n' "$@" >>"$HOME/arguments"\n${line}\n`, {
      mode: 0o755,
    });

  async function run(password = PASSWORD) {
    const values = { MAKER_SERVICE_URL: service.url, MAKER_INSTALLER_KEY: service.macInstaller.publicKey };
    // Windows line ends are put in before the values are filled, so a run succeeds only if they do
    // no harm.
    const script = Buffer.from(fillShellScript(SOURCE.replaceAll('\n', '\r\n'), values)).toString('base64');
    const env = { HOME: home, TMPDIR: home, PATH: `${bin}:${process.env['PATH']}` };
    // script gives the command a terminal of its own, and -e passes on its exit status. Bash reads
    // its program from the pipe, so the answers typed below can reach it only through that
    // terminal.
    const terminal = spawn('script', ['-qec', `echo '${script}' | base64 --decode | bash`, '/dev/null'], {
      env,
    });
    t.after(() => terminal.kill());
    // Listening starts before the prompts are answered, because a close that had already happened
    // would never be reported.
    const closed = once(terminal, 'close');
    let screen = '';
    terminal.stdout.setEncoding('utf8').on('data', text => {
      screen += text;
    });
    await until(() => screen.includes('email Partner: '));
    terminal.stdin.write(`${PARTNER}\n`);
    await until(() => screen.includes('không hiện chữ): '));
    terminal.stdin.write(`${password}\n`);
    const [status] = await closed;
    return { status, screen, isInstalled: existsSync(join(home, 'installed')) };
  }
  const ticket = join(home, 'Library/Application Support/Morvantine Live/data/partner-cai.json');
  return { service, home, ticket, run };
}

test('the command leaves the ticket and installs, and shows the password to nobody', options, async t => {
  const { service, home, ticket, run } = await openMac(t);
  const { status, screen, isInstalled } = await run();
  assert.deepEqual([status, isInstalled], [0, true], screen);
  assert.match(screen, /Partner Minh Anh Studio \(P48213\)\.[\s\S]*Xong! .* Minh Anh Studio\./);
  assert.deepEqual(service.requests[0]?.body, {
    username: PARTNER,
    password: PASSWORD,
    tenMay: 'Máy của Lan',
  });
  // luc is compared with the clock, within ten minutes, and ve is searched for below, so the exact
  // comparison covers only the names.
  const { ve, luc, ...names } = JSON.parse(readFileSync(ticket, 'utf8'));
  assert.deepEqual(names, { tenPartner: 'Minh Anh Studio', maPartner: 'P48213' });
  assert.ok(Math.abs(luc - Date.now()) < 600_000);
  // $HOME is part of the password, so finding it on the screen or among the arguments would mean
  // that the password leaked, or at least that piece of it.
  const visible = screen + readFileSync(join(home, 'arguments'), 'utf8');
  assert.deepEqual([visible.includes('$HOME'), visible.includes(ve)], [false, false]);
});

test(
  'without a ticket nothing is written, and an installer that was changed never runs',
  options,
  async t => {
    const { service, ticket, run } = await openMac(t);
    assert.match((await run('sai')).screen, /Không lấy được vé cài: Sai số điện thoại hoặc mật khẩu\./);
    // The runs share one home folder, so a ticket left by the wrong password above would be found
    // here too.
    for (const fault of ['html', 'drop'] as const) {
      service.faults.add('*', fault);
      const { status, screen } = await run();
      assert.match(screen, /Không lấy được vé cài: Không kết nối được máy chủ/);
      assert.deepEqual([status, existsSync(ticket)], [1, false]);
    }
    // Only the installer is changed, so the ticket is still fetched and written. The signature
    // check must then end the run with status 1 before anything is installed.
    service.macInstaller.script += '# changed\n';
    const { status, screen, isInstalled } = await run();
    assert.match(screen, /không mang chữ ký/);
    assert.deepEqual([status, isInstalled, existsSync(ticket)], [1, false, true]);
  },
);
