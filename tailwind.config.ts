import { resolve } from 'node:path';
import type { Config } from 'tailwindcss';

const pages = resolve(import.meta.dirname, 'app/public');

export default {
  content: [`${pages}/**/*.html`, `${pages}/**/*.ts`],
  theme: { extend: {} },
} satisfies Config;
