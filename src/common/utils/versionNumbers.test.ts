import { expect, it } from 'vitest';
import { isNewerVersion } from './versionNumbers.ts';

it.each([
  ['3.18.10', '3.18.9'],
  ['4.0.0', '3.99.99'],
  ['4.0.0', '4.0.0-beta.2'],
  ['4.0.0-beta.10', '4.0.0-beta.9'],
  ['4.0.0-alpha', '3.18.7'],
])('takes %s for newer than %s, and neither for newer than itself', (newer, older) => {
  expect(isNewerVersion(newer, older)).toBe(true);
  expect([isNewerVersion(older, newer), isNewerVersion(newer, newer), isNewerVersion(older, older)]).not.toContain(
    true,
  );
});
