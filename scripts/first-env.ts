/*
 * Runs the desktop app's env file step on USER_ROOT, as a script of its own.
 */
import { ensureEnvFile } from '../app/desktop/first-env.ts';
import { USER_ROOT } from '../app/server/core/paths.ts';

ensureEnvFile(USER_ROOT);
