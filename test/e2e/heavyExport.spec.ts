import { expect, test } from '@playwright/test';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { startAttackedService, storeLargePicture } from '#server/testing/attackedService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';

test('a board with many of the largest pictures is exported in little memory', async () => {
  test.setTimeout(180_000);
  const service = await startAttackedService();
  try {
    const account = await service.signUp();
    const { homeId, token } = account;
    const url = await storeLargePicture(service.origin, account);
    const { socket, send } = await connectSocket(service.origin, account);
    for (let at = 0; at < 8; at++) {
      // Under another name, the browser fetches the same file once more.
      const image = { original: `${url}?${at}`, regular: `${url}?${at}`, width: 500, height: 500 };
      const id = `1XICZ${String(at).padStart(2, '0')}0000a01`;
      const location = { parentId: homeId, section: 'CANVAS', position: { x: at * 20, y: 0 } };
      expect(await send({ type: 'ELEMENT_CREATE', id, elementType: 'IMAGE', location, content: { image } })).toEqual({
        status: 200,
      });
    }
    const { status } = await fetch(`${service.origin}/media/export/${homeId}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: JSON.stringify({ format: 'canvas', fileType: ExportMimeType.PNG }),
    });
    socket.close();
    expect(status).toBe(200);
    expect((await service.getDamage()).memory).toBeLessThan(1e9);
  } finally {
    await service.close();
  }
});
