import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from '@playwright/test';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { storeLargePicture } from '#server/testing/storeLargePicture.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { startWatchedService } from '#server/testing/watchedService.ts';

test('a board with many of the largest pictures is exported in little memory', async () => {
  test.setTimeout(180_000);
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  const { origin, watch, close } = await startWatchedService(dataDir);
  try {
    const account = await signUp(origin);
    const { homeId, token } = account;
    const url = await storeLargePicture(origin, account);
    const { socket, send } = await connectSocket(origin, account);
    for (let at = 0; at < 8; at++) {
      // Under another name, the browser fetches the same file once more.
      const image = { original: `${url}?${at}`, regular: `${url}?${at}`, width: 500, height: 500 };
      const id = `1XICZ${String(at).padStart(2, '0')}0000a01`;
      const location = { parentId: homeId, section: 'CANVAS', position: { x: at * 20, y: 0 } };
      expect(await send({ type: 'ELEMENT_CREATE', id, elementType: 'IMAGE', location, content: { image } })).toEqual({
        status: 200,
      });
    }
    const { memory } = await watch(async () => {
      const { status } = await fetch(`${origin}/media/export/${homeId}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
        body: JSON.stringify({ format: 'canvas', fileType: ExportMimeType.PNG }),
      });
      expect(status).toBe(200);
    });
    socket.close();
    expect(memory).toBeLessThan(1000);
  } finally {
    await close();
    await rm(dataDir, { recursive: true, force: true });
  }
});
