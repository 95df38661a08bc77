/*
 * Checks the markup of icons, the presence of used icons in the sprite, and the fill of sliders.
 * The second test reads the sources from disk by relative paths, so the run has to start in the
 * project's root folder.
 */
import assert from 'node:assert/strict';
import { globSync, readFileSync } from 'node:fs';
import { test } from 'node:test';
import { vzlIcon } from '../../../app/public/shared/lib/icon-markup.ts';
import { filledPercent } from '../../../app/public/shared/lib/slider-fill.ts';

test('icon markup', () => {
  const attributes =
    'aria-hidden="true" focusable="false"><use href="/shared/icons.svg#vzl-copy"></use></svg>';
  assert.equal(vzlIcon('copy'), `<svg class="vzl-icon" ${attributes}`);
  assert.equal(vzlIcon('copy', 'vzl-icon--sm'), `<svg class="vzl-icon vzl-icon--sm" ${attributes}`);
});

test('every icon that a page asks for is in the sprite', () => {
  const sprite = readFileSync('app/public/shared/icons.svg', 'utf8');
  const asked = new Set<string>();
  for (const path of globSync('app/public/**/*.{ts,html}')) {
    // A call or an `icon:` property fills the first group, a direct link the second, so one of the
    // two is undefined in each match. Names that are computed at run time are not seen.
    const forms = /(?:(?:vzlIcon|iconNode)\(|icon: )'([a-z-]+)'|icons\.svg#vzl-([a-z-]+)/g;
    for (const [, called, linked] of readFileSync(path, 'utf8').matchAll(forms)) asked.add(called ?? linked!);
  }
  // Guards the check below: if the pattern stopped matching, an empty set would have no missing
  // icons and pass.
  assert.ok(asked.size > 15);
  const missing = [...asked].filter(name => !sprite.includes(`id="vzl-${name}"`));
  assert.deepEqual(missing, []);
});

test('how far a slider is filled', () => {
  // Empty limits act as 0 and 100, and 130 is cut to 100. Where min equals max, the result is as
  // if the span were 100: 30 - 30 gives 0 and 25 - 0 gives 25.
  const cases: [string, string, string, number][] = [
    ['50', '0', '100', 50],
    ['130', '', '', 100],
    ['30', '30', '30', 0],
    ['25', '0', '0', 25],
    ['60', '0', '120', 50],
  ];
  for (const [value, min, max, percent] of cases) assert.equal(filledPercent({ value, min, max }), percent);
});
