import { mkdtemp, rm } from 'node:fs/promises';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, it, onTestFinished } from 'vitest';
import { signUp } from './testing/apiClient.ts';
import { storeLargePicture } from './testing/storeLargePicture.ts';
import { isUnnoticed, startWatchedService } from './testing/watchedService.ts';

it('passes a large picture on to a hundred strangers who never read it', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  const { origin, watch, close } = await startWatchedService(dataDir);
  onTestFinished(async () => {
    await close();
    await rm(dataDir, { recursive: true, force: true });
  });
  const url = await storeLargePicture(origin, await signUp(origin));
  const { hostname, port } = new URL(origin);
  const damage = await watch(async () => {
    const lines = Array.from({ length: 100 }, () => {
      const line = connect(Number(port), hostname).on('error', () => {});
      line.write(`GET /api/media/safe?url=${encodeURIComponent(url)} HTTP/1.1\r\nHost: ${hostname}\r\n\r\n`);
      return line;
    });
    await wait(8000);
    for (const line of lines) line.destroy();
  });
  expect(damage).toSatisfy(isUnnoticed);
}, 120_000);
