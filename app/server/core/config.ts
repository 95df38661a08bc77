import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { LOOPBACK } from './loopback.ts';
import { DATA_DIR, ENV_PATH, ensureDir } from './paths.ts';

/** A mark that some editors put first, and blanks behind a value: the parser takes both for something else. */
const INVISIBLE = /^\uFEFF|[ \t]+$/gm;

/** A variable that the environment already holds wins, also when it is empty there. */
function loadEnvFile(): void {
  if (!existsSync(ENV_PATH)) return;
  const text = readFileSync(ENV_PATH, 'utf8').replace(INVISIBLE, '');
  for (const [name, value] of Object.entries(parseEnv(text))) {
    process.env[name] ??= value;
  }
}

function resolveSessionSecret(): string {
  const given = process.env['SESSION_SECRET'];
  if (given) return given;
  const file = join(ensureDir(DATA_DIR), 'session-secret');
  const stored = existsSync(file) ? readFileSync(file, 'utf8').trim() : '';
  if (stored) return stored;
  const secret = randomBytes(32).toString('hex');
  rmSync(file, { force: true }); // only a new file gets the mode
  writeFileSync(file, secret, { mode: 0o600 });
  return secret;
}

function readConfig() {
  loadEnvFile();
  const env = process.env;
  const HOST = env['HOST'] || '0.0.0.0';
  const ADMIN_PASSWORD = env['ADMIN_PASSWORD'] ?? '';
  const isLoopbackOnly = LOOPBACK.includes(HOST);
  if (!ADMIN_PASSWORD && !isLoopbackOnly) {
    const refusal = new Error(
      [
        `Chưa đặt ADMIN_PASSWORD nhưng server đang mở ra ngoài (HOST=${HOST}).`,
        '  → Tạo file .env ở gốc dự án với dòng:  ADMIN_PASSWORD=pin-riengtu-mayx',
        '  → Hoặc chỉ chạy nội bộ máy này:        HOST=127.0.0.1',
      ].join('\n'),
    );
    throw Object.assign(refusal, { code: 'OPEN_WITHOUT_PASSWORD' });
  }
  return {
    PORT: Number(env['PORT'] || 4000),
    HOST,
    ADMIN_PASSWORD,
    TRUST_PROXY: env['TRUST_PROXY'] === '1',
    SECURE_COOKIE: env['SECURE_COOKIE'] === '1',
    CLOUD_URL: env['CLOUD_URL'] ?? '',
    isLoopbackOnly,
    authEnabled: ADMIN_PASSWORD !== '',
    SESSION_SECRET: resolveSessionSecret(),
  };
}

/** Read once when the server loads; a changed .env counts from the next start. */
export const config = Object.freeze(readConfig());
