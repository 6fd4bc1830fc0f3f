import { connect } from 'node:net';
import { range } from 'es-toolkit';
import { expect } from 'vitest';
import { BOARDS_ROUTE } from '#common/api/elementsApi.ts';
import { it } from './testing/sharedBoard.ts';

it('keeps only so many answers for somebody who does not read them, and goes on answering others', async ({
  scene,
}) => {
  const { ann, bob, boardId, seed, request, origin } = scene;
  for (const _ of range(5)) seed.add('CARD', boardId, { content: { textContent: 'a'.repeat(8e6) } });
  const { hostname, port } = new URL(origin);
  const route = `${BOARDS_ROUTE}?ids=${boardId}`;
  const lines = range(10).map(() => {
    const line = connect(Number(port), hostname).on('error', () => {});
    line.write(`GET /api/${route} HTTP/1.1\r\nHost: a\r\nAuthorization: Bearer ${ann.token}\r\n\r\n`);
    return line;
  });
  async function getStatus() {
    const { status, body } = await fetch(`${origin}/api/${route}`, {
      headers: { Authorization: `Bearer ${ann.token}` },
    });
    await body?.cancel();
    return status;
  }
  await expect.poll(getStatus, { timeout: 120_000 }).toBe(429);
  expect((await request(route, bob)).status).toBe(200);

  for (const line of lines) line.destroy();
  await expect.poll(getStatus, { timeout: 60_000 }).toBe(200);
}, 240_000);
