// Import this first: it gives the test process a data folder of its own, before any server module asks
// where the data lies. The folder goes when the process ends.
import { temporaryFolder } from './temporary-folder.ts';

export const dataRoot = temporaryFolder('test');

process.env['VZL_USER_DATA'] = dataRoot;
process.env['HOST'] = '127.0.0.1';
process.env['ADMIN_PASSWORD'] ??= '';
// No debug port at all, so that no test attaches to the developer's own Chrome.
process.env['CDP_PORT'] = '1';
