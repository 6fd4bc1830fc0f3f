import { range } from 'es-toolkit';
import { expect } from 'vitest';
import { BOARDS_ROUTE } from '#common/api/elementsApi.ts';
import { APP_INIT_ROUTE, CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { it, update } from './testing/sharedBoard.ts';
import { connectSocket } from './testing/testSocket.ts';

it('lets a class of guests, ten windows of one person and a school at one address work without a limit', async ({
  scene,
}) => {
  const { ann, boardId, noteId, request, seed, stores, origin } = scene;
  for (const _ of range(500)) seed.add('CARD', boardId, { content: { textContent: 'A tree. '.repeat(50) } });
  const { email, password } = ann;
  const link = seed.publish(boardId);
  const tokens = await stores.permissionTokens.issue(link);
  const ask = (route: string, token?: string) => request(route, { token }).then(({ status }) => status);

  const guests = range(30).map((at) => ask(`${BOARDS_ROUTE}?ids=${boardId}&tokens=${tokens}&deviceId=guest${at}`));
  const pupils = range(30).map(async () => (await request('auth/login', { body: { email, password } })).status);
  const windows = range(10).map(async (at) => {
    const { socket, send } = await connectSocket(origin, ann, [boardId]);
    const loads = [CURRENT_USER_ROUTE, APP_INIT_ROUTE, `${BOARDS_ROUTE}?ids=${boardId}`].map((route) =>
      ask(route, ann.token),
    );
    const edits: (number | undefined)[] = [];
    for (const edit of range(5)) edits.push((await send(update(noteId, { title: `${at} ${edit}` }))).status);
    socket.close();
    return [...(await Promise.all(loads)), ...edits];
  });
  const statuses = (await Promise.all([...guests, ...pupils, ...windows])).flat();
  expect(statuses).toEqual(Array(30 + 30 + 10 * 8).fill(200));
}, 60_000);
