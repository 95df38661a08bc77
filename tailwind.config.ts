import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Config } from 'tailwindcss';

const pages = resolve(import.meta.dirname, 'app/public');
const tokens = readFileSync(`${pages}/shared/theme/tokens.css`, 'utf8');

/** The palette of the style sheet, so that a utility and a component never differ by a shade. */
const colors = Object.fromEntries(
  [...tokens.matchAll(/--([\w-]+): (#[0-9a-f]{6});/g)].map(([, name, value]) => [name!, value!]),
);

export default {
  content: [`${pages}/**/*.html`, `${pages}/**/*.ts`],
  // The base styles stand in theme.css, which also serves pages without utilities.
  corePlugins: { preflight: false },
  // Our loading logo has this name, and would get a blue frame.
  blocklist: ['ring'],
  theme: {
    colors: { ...colors, white: '#fff', black: '#000', transparent: 'transparent', current: 'currentColor' },
    fontFamily: { sans: 'var(--font)', mono: 'var(--font-mono)' },
    fontSize: Object.fromEntries(
      ['xs', 'sm', 'base', 'md', 'lg', 'xl'].map(size => [size, `var(--text-${size})`]),
    ),
    borderRadius: {
      none: '0',
      sm: 'var(--radius-sm)',
      DEFAULT: 'var(--radius)',
      lg: 'var(--radius-lg)',
      full: 'var(--radius-full)',
    },
    boxShadow: { DEFAULT: 'var(--shadow)', lifted: 'var(--shadow-lifted)', none: 'none' },
  },
} satisfies Config;
