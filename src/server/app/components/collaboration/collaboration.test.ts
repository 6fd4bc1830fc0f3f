import { setTimeout as wait } from 'node:timers/promises';
import { io } from 'socket.io-client';
import { expect, onTestFinished, vi } from 'vitest';
import { it, type Scene } from '#server/testing/sharedBoard.ts';

const move = (x: number) => ({ type: 'CURSOR_UPDATE', x, y: 1 });
const stroke = { type: 'LIVE_DRAWING_UPDATE_PATH', path: { id: 'a' } };

async function joinLive({ origin, boardId }: Scene, { userId, token }: { userId: string; token: string }) {
  const socket = io(`${origin}/collaboration`, {
    query: { userId },
    auth: { token },
    transports: ['websocket'],
    forceNew: true,
  });
  onTestFinished(() => void socket.close());
  const received: Record<string, unknown>[] = [];
  socket.on('action', (action) => received.push(action));
  await new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));
  socket.emit('join-room', { channel: boardId });

  /** A round trip on the same line, behind which nothing sent earlier is still on its way in either direction. */
  const mainLine = socket.io.socket('/', { auth: { token } });
  onTestFinished(() => void mainLine.close());
  const makeRoundTrip = () => mainLine.emitWithAck('update-channels', {});
  async function settle() {
    await makeRoundTrip();
    // The service passes on together what comes within a moment.
    await wait(20);
    await makeRoundTrip();
  }
  await settle();

  return {
    socket,
    received,
    async send(...actions: unknown[]) {
      for (const action of actions) socket.emit('action', action);
      await settle();
    },
    take: () => settle().then(() => received.splice(0)),
  };
}

it('refuses a connection in the name of somebody else', async ({ scene }) => {
  await expect(joinLive(scene, { userId: scene.ann.userId, token: scene.eve.token })).rejects.toThrow('credentials');
});

it('passes checked cursors to the other readers of the board, under the name of the connection', async ({ scene }) => {
  const [ann, annElsewhere, bob, eve] = [
    await joinLive(scene, scene.ann),
    await joinLive(scene, scene.ann),
    await joinLive(scene, scene.bob),
    await joinLive(scene, scene.eve),
  ];
  await eve.send(move(9));
  await ann.send(null, { type: 'ELEMENT_DELETE' }, { ...move(1), cursorType: 'axe' });
  await ann.send({ type: stroke.type, path: { id: 'a'.repeat(2e6) } });
  await ann.send({ ...move(2), userId: scene.eve.userId, sync: true });

  expect(await bob.take()).toEqual([{ ...move(2), userId: scene.ann.userId, remote: true }]);
  expect([await ann.take(), await annElsewhere.take(), await eve.take()]).toEqual([[], [], []]);
});

it('goes by the rights of the moment: a reader points but does not draw, a removed one is cut off', async ({
  scene,
}) => {
  const [ann, bob] = [await joinLive(scene, scene.ann), await joinLive(scene, scene.bob)];
  await bob.send(stroke);
  scene.seed.grant(scene.boardId, scene.bob.userId, 1);
  await bob.send(stroke, move(1));
  expect(await ann.take()).toMatchObject([stroke, move(1)]);

  scene.seed.grant(scene.boardId, scene.bob.userId, -1);
  await bob.send(move(2));
  await ann.send(move(3));
  expect([await ann.take(), await bob.take()]).toEqual([[], []]);
});

it.for(['leave-room', 'join-room', 'close', 'sign-out'])(
  'removes cursor and strokes after %s',
  async (way, { scene }) => {
    const [ann, bob] = [await joinLive(scene, scene.ann), await joinLive(scene, scene.bob)];
    await ann.send(move(1));

    if (way === 'close') ann.socket.close();
    else if (way === 'sign-out') await scene.request('auth/clear-session', scene.ann);
    else ann.socket.emit(way, { channel: way === 'join-room' ? scene.homeId : scene.boardId });

    const fromAnn = { userId: scene.ann.userId, remote: true };
    await vi.waitFor(() =>
      expect(bob.received.slice(1)).toEqual([
        { type: 'CURSOR_REMOVE', ...fromAnn },
        { type: 'LIVE_DRAWING_END', ...fromAnn },
      ]),
    );
  },
);

it('tells those on a board of a viewer who is no contact, unless that viewer is anonymous', async ({ scene }) => {
  const { ann, bob, eve, boardId, homeId, request, seed, stores } = scene;
  const seenBy = async (asker: { token: string }) =>
    Object.keys((await request<{ users: object }>(`users/activity?boardId=${boardId}`, asker)).body.users);
  await bob.send({ type: 'USER_NAVIGATE', newBoardId: boardId });
  expect(await seenBy(eve)).toEqual([]);

  seed.grant(homeId, eve.userId, 1);
  expect(await seenBy(eve)).toEqual([ann.userId, bob.userId]);

  stores.users.update(bob.userId, { settings: { enableAnonymousViewing: true } });
  const [liveBob, liveEve] = [await joinLive(scene, bob), await joinLive(scene, eve)];
  await liveBob.send(move(1));
  expect([await seenBy(eve), await liveEve.take()]).toEqual([[ann.userId], []]);
});
