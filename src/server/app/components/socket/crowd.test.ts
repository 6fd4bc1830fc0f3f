import { range } from 'es-toolkit';
import { expect, vi } from 'vitest';
import { it, update } from '#server/testing/sharedBoard.ts';
import { connectSocket } from '#server/testing/testSocket.ts';

/** After these a client comes back by itself. */
const REASONS_TO_RETURN = ['transport close', 'transport error'];

const getTitle = ({ type, updates }: Record<string, unknown>) =>
  type === 'ELEMENT_UPDATE' && Array.isArray(updates) ? updates[0].changes.title : undefined;

it('shows everybody the edits of one note in the same order, their own at the place of its answer', async ({
  scene,
}) => {
  const { clients, noteId, boardId, seed, eve, stored } = scene;
  seed.grant(boardId, eve.userId, 15);
  const histories = await Promise.all(
    clients.map(async ({ socket }, client) => {
      const history: string[] = [];
      socket.on('action', (action) => history.push(getTitle(action)));
      for (const turn of range(12)) {
        const title = `${client}-${turn}`;
        await new Promise<void>((resolve) => {
          socket.emit('action', update(noteId, { title }), () => {
            history.push(title);
            resolve();
          });
        });
      }
      return history;
    }),
  );
  for (const client of clients) await client.take();

  expect(histories[0]).toHaveLength(48);
  for (const history of histories) expect(history).toEqual(histories[0]);
  expect(stored(noteId)?.content?.title).toBe(histories[0]?.at(-1));
});

it('stores what arrives together with an edit that the database cannot take', async ({ scene }) => {
  const { ann, bob, eve, noteId, boardId, seed, stores, stored } = scene;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const poisonedId = seed.add('CARD', boardId);
  // The whole transaction is gone, as after a full disk.
  stores.db.run(`CREATE TEMP TRIGGER fault BEFORE INSERT ON elements WHEN new.id = '${poisonedId}'
    BEGIN SELECT RAISE(ROLLBACK, 'fault'); END`);
  const secondId = seed.add('CARD', boardId);

  const answers = await Promise.all([
    ann.send(update(noteId, { title: 'first' })),
    bob.send(update(poisonedId, { title: 'x' })),
    eve.send(update(noteId, { title: 'x' })),
  ]);
  const last = await ann.send(update(secondId, { title: 'last' }));

  expect([...answers, last].map(({ status }) => status)).toEqual([200, 500, 403, 200]);
  expect([noteId, secondId, poisonedId].map((id) => stored(id)?.content?.title)).toEqual(['first', 'last', undefined]);
  expect((await bob.take()).map(getTitle)).toEqual(['first', 'last']);
});

it('answers others at once while one client floods, and cuts that one off before its messages pile up', async ({
  scene,
}) => {
  const { ann, bob, noteId } = scene;
  let answered = 0;
  const flood = (count: number) => {
    for (const title of range(count))
      ann.socket.emit('action', update(noteId, { title: `${title}` }), () => answered++);
  };
  flood(900);
  expect(await bob.send(update(noteId, { title: 'calm' }))).toEqual({ status: 200 });
  expect(answered).toBeLessThan(50);

  const cut = new Promise((resolve) => ann.socket.on('disconnect', resolve));
  flood(2000);
  expect(REASONS_TO_RETURN).toContain(await cut);
  expect(await bob.send(update(noteId, { title: 'calmer' }))).toEqual({ status: 200 });
});

it('cuts off a client that does not read before its messages pile up, and holds up nobody else', async ({ scene }) => {
  const { origin, ann, annElsewhere } = scene;
  const stalled = await connectSocket(origin, ann, [`${ann.userId}-PERSONAL`]);
  const cut = new Promise((resolve) => stalled.socket.on('disconnect', resolve));
  const { ws: line } = Object.assign(stalled.socket.io.engine.transport);
  line.pause();
  const text = 'x'.repeat(1e6);
  for (const _ of range(22)) await ann.send({ type: 'ELEMENT_CLIPBOARD_SAVE', text, sync: true });
  expect(await annElsewhere.take()).toHaveLength(22);

  line.resume();
  expect(REASONS_TO_RETURN).toContain(await cut);
  expect((await stalled.take()).length).toBeLessThan(22);
});
