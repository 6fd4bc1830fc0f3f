/*
 * Fails when a release raises the version in only some of its places; the newest notes must stand
 * first in RELEASES.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { RELEASES } from '../cms/releases.ts';

it('has one version in the package, whose release is installed, in the running program and in the newest notes', () => {
  const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
  expect([APP_VERSION, RELEASES[0].version]).toEqual([version, version]);
});
