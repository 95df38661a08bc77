import { ensureEnvFile } from '../app/server/core/first-env.ts';

ensureEnvFile();
