import { connect } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { startAttackedService, storeLargePicture } from './testing/attackedService.ts';

// Other programs may hold up an answer, too.
it('passes a large picture on to a hundred strangers who never read it', { retry: 2, timeout: 60_000 }, async ({
  onTestFinished,
}) => {
  const service = await startAttackedService();
  onTestFinished(service.close);
  const { origin } = service;
  const url = await storeLargePicture(origin, await service.signUp());
  const { hostname, port } = new URL(origin);
  const lines = Array.from({ length: 100 }, () => {
    const line = connect(Number(port), hostname).on('error', () => {});
    line.write(`GET /api/media/safe?url=${encodeURIComponent(url)} HTTP/1.1\r\nHost: ${hostname}\r\n\r\n`);
    return line;
  });
  await wait(8000);
  const damage = await service.getDamage();
  for (const line of lines) line.destroy();
  expect(damage.longestWait).toBeLessThan(1000);
  expect(damage.memory).toBeLessThan(1e9);
});
