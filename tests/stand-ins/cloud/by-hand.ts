// The stand-in cloud as a program: npm run fake-cloud -- [port]
import { createInterface } from 'node:readline';
import { setTimeout as sleep } from 'node:timers/promises';
import { messageOf } from '../../../app/common/message-of.ts';
import { PASSWORD } from './accounts.ts';
import { FakeCloud } from './index.ts';
import { addSampleCustomers, addSampleProducts } from './samples.ts';

/**
 * The port is the first argument, or 4600 without one.
 */
const cloud = await FakeCloud.start(Number(process.argv[2] ?? 4600));
const { keys, faults } = cloud;
addSampleProducts(cloud.store);
addSampleCustomers(cloud);

const FAULTS = ['html', 'drop', 'hang', 'lose-reply', 'cut', 'stall'] as const;

keys.set('fail', {
  help: `<${FAULTS.join('|')}|status|page403> [GET /config]: spoil every such request, or all`,
  run(kind = '500', ...route) {
    // 'page403' gives 403 here and becomes a page fault. Other words give NaN, so '404' becomes
    // status 404 and an unknown word status 500.
    const page = Number(/^page(\d+)$/.exec(kind)?.[1]);
    const fault = FAULTS.find(name => name === kind) ?? (page ? { page } : { status: Number(kind) || 500 });
    // The command line was split at spaces, so 'GET' and '/config' are joined again; no route
    // means '*'. The infinite count keeps the fault until `well` clears it.
    faults.add(route.join(' ') || '*', fault, Number.POSITIVE_INFINITY);
  },
});
keys.set('freeze', {
  help: '[seconds]: let every request wait that long from now',
  // The timer starts with the command and is shared: with 10 seconds, a request that comes after 4
  // waits the remaining 6, and later ones find it already over.
  run: (seconds = '10') =>
    void faults.add('*', { until: sleep(Number(seconds) * 1000) }, Number.POSITIVE_INFINITY),
});
keys.set('well', { help: 'end all faults', run: () => faults.clear() });
keys.set('log', {
  help: 'the last requests',
  run: () => cloud.requests.slice(-20).map(({ route }) => route),
});

/**
 * Built from the shared map at the time of the call, so commands added by the cloud's own parts
 * are listed too.
 */
const help = () => [...keys].map(([name, key]) => `  ${name.padEnd(10)} ${key.help}`).join('\n');

console.log(`Cloud stand-in. Start the app with CLOUD_URL=${cloud.url}`);
for (const { username, role } of cloud.accounts.all) console.log(`  ${username} / ${PASSWORD} (${role})`);
console.log(`Commands:\n${help()}`);

for await (const line of createInterface(process.stdin)) {
  const [name = '', ...words] = line.trim().split(/\s+/);
  try {
    // An empty line or an unknown command prints the help, and a command that returns nothing
    // prints 'ok'. Errors are caught for each line, so a refused command does not end the program.
    console.log((await (keys.get(name)?.run ?? help)(...words)) ?? 'ok');
  } catch (error) {
    console.log(messageOf(error));
  }
}
