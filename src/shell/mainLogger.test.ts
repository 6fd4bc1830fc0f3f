import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { mainLogger, startLogFile } from './mainLogger.ts';

it.each([
  ['the fields of an error', Object.assign(new Error('Refused'), { config: { data: 'Private' } }), 'Error: Refused'],
  ['the fields of a record', { status: 403, errorDetails: 'Private', action: { text: 'Private' } }, 'status: 403'],
  ['records in a list', [{ textContent: 'Private' }], 'textContent'],
  ['a header in a text', 'Authorization: Bearer Private', 'Authorization'],
  ['tokens in an address', new Error('GET /boards?permissionTokens=Private,Private&all=1'), '&all=1'],
  ['a bare token', 'Wrong token eyJPrivate.Private.Private', 'Wrong token'],
])('keeps %s out of the log file', (_name, detail, kept) => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvine-test-'));
  const print = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => {
    print.mockRestore();
    rmSync(folder, { recursive: true });
  });
  startLogFile(join(folder, 'main.log'));

  mainLogger.error('It failed', detail);
  const log = readFileSync(join(folder, 'main.log'), 'utf8');
  expect(log).toContain(kept);
  expect(log).not.toContain('Private');
});
