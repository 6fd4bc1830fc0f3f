import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { createDice } from '#common/testing/dice.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { startNodeClient } from '../support/nodeClient.ts';
import { startServiceProcess } from '../support/serviceProcess.ts';
import { watchDatabase } from '../support/watchDatabase.ts';
import { startWeakLine } from '../support/weakLine.ts';

/** Words that hardly get shorter when they are packed. */
function compose(length: number) {
  const roll = createDice(1);
  return Array.from({ length: length / 500 }, () =>
    Array.from({ length: 80 }, () => roll(36 ** 5).toString(36)).join(' '),
  );
}

it('saves a long text over a slow line that keeps breaking, and after it only what changes', {
  timeout: 90_000,
}, async () => {
  const service = await startServiceProcess();
  onTestFinished(service.dispose);
  const database = watchDatabase(service.dataDir);
  onTestFinished(database.close);
  const { homeId, token } = await signUp(service.origin);
  // Half of the text gets through before the line breaks.
  const line = await startWeakLine(service.port, { bytesPerSecond: 10_000, lifetime: 3000 });
  onTestFinished(line.dispose);
  const client = await startNodeClient({
    origin: line.origin,
    token,
    bufferFile: join(service.dataDir, 'client.json'),
  });
  onTestFinished(client.kill);
  const waitUntilSaved = () =>
    vi.waitFor(async () => expect(await client.run('countUnsent')).toBe(0), { timeout: 40_000, interval: 50 });

  await client.run('openHomeBoard');
  const id = await client.run('createNote');
  await client.run('write', id, compose(60_000));
  await waitUntilSaved();
  const bytesBefore = line.countBytesSent();
  for (const place of [100, 5000, 90_000]) await client.run('insert', id, 'here ', place);
  await waitUntilSaved();

  expect(bytesBefore).toBeGreaterThan(35_000);
  expect(line.countBytesSent() - bytesBefore).toBeLessThan(10_000);
  const stored = JSON.stringify(database.getChildren(homeId));
  expect(stored.split('here ')).toHaveLength(4);
  expect(stored.length).toBeGreaterThan(60_000);
  expect((await client.run('getActions')).filter(({ type }) => type === 'ERROR_MODAL_OPEN')).toEqual([]);
});
