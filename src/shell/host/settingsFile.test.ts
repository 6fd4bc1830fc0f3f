import { existsSync, mkdtempSync, readFileSync, rmSync, truncateSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { openSettingsFile } from './settingsFile.ts';

function setUp() {
  const folder = mkdtempSync(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'settings');
  const warn = vi.fn();
  return { file, warn, open: () => openSettingsFile(file, warn) };
}

it("lets two handles see each other's writes, and shows no text in the file", () => {
  const { file, open } = setUp();
  const [first, second] = [open(), open()];
  first.set('sendBuffer', { text: 'Private note' });
  second.set('port', 20_001);
  expect(second.get('sendBuffer')).toEqual({ text: 'Private note' });
  expect(readFileSync(file, 'latin1')).not.toContain('Private');

  second.delete('sendBuffer');
  expect([first.get('sendBuffer'), first.get('port')]).toEqual([undefined, 20_001]);
});

it('sets a damaged file aside, says so and starts anew', () => {
  const { file, warn, open } = setUp();
  open().set('port', 20_001);
  truncateSync(file, 30);

  expect(open().get('port')).toBeUndefined();
  expect(existsSync(`${file}.damaged`)).toBe(true);
  expect(warn).toHaveBeenCalledOnce();
});
