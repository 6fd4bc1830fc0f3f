import { gzipSync } from 'node:zlib';
import { expect, vi } from 'vitest';
import { createElementId } from '#common/uid/createElementId.ts';
import { DAY, MINUTE } from '#common/utils/timeUtil.ts';
import { batch, create, it, move, onCanvas, remove, update } from '#server/testing/sharedBoard.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { getWorkingTime } from '../../workingTime.ts';
import { createMessagePieces } from './messagePieces.ts';

it('lets nobody connect as somebody else', async ({ scene: { origin, ann, eve } }) => {
  await expect(connectSocket(origin, { userId: ann.userId, token: eve.token })).rejects.toThrow('credentials_required');
  await expect(connectSocket(origin, { userId: ann.userId, token: 'wrong' })).rejects.toThrow('credentials_required');
});

it('handles messages in order of arrival, also when an earlier one has tokens to verify', async ({ scene }) => {
  const { ann, bob, boardId, newId, stored, seed, stores } = scene;
  const id = newId();
  const tokens = [await stores.permissionTokens.issue(seed.publish(boardId))];

  const answers = await Promise.all([
    ann.send({ ...create(id, boardId), tokens }),
    ann.send({ ...update(id, { title: 'first' }), tokens }),
    ann.send(update(id, { title: 'second' })),
  ]);

  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  expect(stored(id)?.content?.title).toBe('second');
  expect((await bob.take()).map(({ type }) => type)).toEqual(['ELEMENT_CREATE', 'ELEMENT_UPDATE', 'ELEMENT_UPDATE']);
});

it('relays once to every other reader, in the name of the real sender, without its client id and transport marks', async ({
  scene,
}) => {
  const { ann, annElsewhere, bob, eve, boardId, homeId } = scene;
  const marks = {
    sync: true,
    tokens: ['t'],
    channels: [eve.userId],
    emissionId: 'e',
    replay: true,
    clientProcess: true,
  };
  const envelope = { deviceId: 'd', sessionId: 's', timestamp: 5, silent: true };

  await ann.send({
    ...update(boardId, { color: null }),
    ...marks,
    ...envelope,
    user: { _id: bob.userId, clientId: 'c' },
  });

  const relayed = {
    ...update(boardId, { color: null }),
    ...envelope,
    remote: true,
    user: { _id: ann.userId },
  };
  expect(await annElsewhere.take()).toEqual([{ ...relayed, activity: { boardId: homeId } }]);
  expect(await bob.take()).toEqual([{ ...relayed, activity: { boardId } }]);
  expect([await ann.take(), await eve.take()]).toEqual([[], []]);
});

it('applies an emission once, and an equal action with another id again', async ({ scene }) => {
  const { ann, annElsewhere, bob, boardId, noteId, stored } = scene;
  const there = move(noteId, onCanvas(boardId, 9));
  await ann.send({ ...there, emissionId: 'there' });
  await ann.send({ ...move(noteId, onCanvas(boardId, 1)), emissionId: 'back' });

  expect(await annElsewhere.send({ ...there, emissionId: 'there' })).toEqual({ status: 200 });
  expect(stored(noteId)?.location?.position?.x).toBe(1);

  await ann.send({ ...there, emissionId: 'again' });
  expect(stored(noteId)?.location?.position?.x).toBe(9);
  expect(await bob.take()).toHaveLength(3);
});

it('keeps nothing of a batch that fails, not even its emission id', async ({ scene }) => {
  const { ann, bob, boardId, noteId, newId, stored, request } = scene;
  const [firstId, lateId] = [newId(), newId()];
  const members = [
    create(firstId, boardId),
    { type: 'ELEMENTS_SELECTED', ids: [noteId] },
    batch(update(lateId, { title: 'x' })),
  ];
  const emission = { ...batch(...members), emissionId: 'b' };

  expect(await ann.send(emission)).toMatchObject({ status: 503 });
  expect([stored(firstId), await bob.take()]).toEqual([undefined, []]);
  expect(JSON.stringify((await request('users/activity', bob)).body)).not.toContain(noteId);

  await ann.send(create(lateId, boardId));
  expect(await ann.send(emission)).toEqual({ status: 200 });
  expect(stored(firstId)).toBeDefined();
});

it('gives each receiver only the members and entries that it may read', async ({ scene }) => {
  const { ann, annElsewhere, bob, eve, homeId, noteId, secretId, newId } = scene;
  const entries = [secretId, noteId].map((id) => ({ id, changes: { caption: id === secretId ? 'secret' : 'open' } }));

  await ann.send(
    batch(
      create(newId(), homeId, 'CARD', { textContent: 'secret' }),
      { type: 'ELEMENT_UPDATE', updates: entries },
      { type: 'ELEMENT_MOVE_AND_UPDATE', id: noteId, location: onCanvas(homeId), changes: { caption: 'secret' } },
      batch(update(noteId, { textContent: 'secret' })),
      { type: 'ELEMENT_CLIPBOARD_SAVE', text: 'secret', sync: true },
    ),
  );

  const seen = await bob.take();
  expect(JSON.stringify(seen)).not.toContain('secret');
  expect(seen).toMatchObject([
    {
      payload: [
        { remote: true, updates: [{ id: noteId, changes: { caption: 'open' } }] },
        { remote: true, type: 'ELEMENT_MOVE_AND_UPDATE', location: { parentId: homeId } },
      ],
    },
  ]);
  expect((await annElsewhere.take())[0]?.payload).toHaveLength(5);
  expect(await eve.take()).toEqual([]);
});

it('tests the right at each delivery', async ({ scene: { ann, bob, eve, boardId, noteId, seed, stores } }) => {
  const link = seed.publish(boardId);
  await eve.send({ type: 'USER_ACTIVITY_HEARTBEAT', tokens: [await stores.permissionTokens.issue(link)] });
  seed.grant(boardId, bob.userId, -1);
  await ann.send(update(noteId, { title: 'one' }));
  expect([(await bob.take()).length, (await eve.take()).length]).toEqual([0, 1]);

  stores.permissions.save({ ...link, status: 'REVOKED' });
  await ann.send(update(noteId, { title: 'two' }));
  expect(await eve.take()).toEqual([]);
});

it("closes another user's board to every action, whoever the sender claims to be", async ({ scene }) => {
  const { ann, eve, boardId, noteId, newId, seed, stores } = scene;
  const ownId = seed.add('CARD', eve.homeId);
  const ownCloneId = seed.add('CLONE', eve.homeId, { content: { linkTo: ownId } });
  const deletedId = seed.add('CARD', boardId, { location: { parentId: boardId, section: 'DELETED' } });
  const dump = () => stores.db.all('SELECT * FROM elements ORDER BY id');
  const before = dump();

  const attacks = [
    create(newId(), boardId),
    create(noteId, eve.homeId),
    create(deletedId, eve.homeId),
    create(newId(), eve.homeId, 'CLONE', { linkTo: noteId }),
    update(noteId, { title: 'x' }),
    update(noteId, { title: 'x' }, { isCloneUpdate: true, cloneId: ownCloneId }),
    update(noteId, { reactions: [] }, { updateType: 'REACTION', reactionLatest: { emojiCode: '1F44D' } }),
    update(ownId, {}, { location: onCanvas(boardId) }),
    move(noteId, onCanvas(eve.homeId)),
    move(ownId, onCanvas(boardId)),
    remove(noteId),
    batch(update(ownId, { title: 'x' }), remove(boardId)),
    { type: 'ELEMENT_DIFF_UPDATE', id: noteId, changes: { textContent: [] } },
    { type: 'ELEMENT_MOVE_AND_UPDATE', id: noteId, location: onCanvas(eve.homeId), changes: {} },
    { type: 'ELEMENT_SET_TYPE', id: noteId, elementType: 'DOCUMENT' },
    { type: 'ELEMENT_SET_TYPE', id: ownId, elementType: 'CLONE', changes: { linkTo: noteId } },
    { type: 'ELEMENT_CONVERT_TO_CLONE', id: ownId, originalElementId: noteId },
    { type: 'ELEMENT_CONVERT_TO_CLONE', id: noteId, originalElementId: ownId },
    { type: 'ELEMENT_CONVERT_TO_CLONE_REVERT', clonedElementId: noteId, clonedElementOriginalType: 'CARD' },
    { type: 'ELEMENTS_RESET_SCORES', scores: [{ id: noteId, score: 1 }] },
    { type: 'ELEMENT_FORCE_LOAD', id: boardId },
    { type: 'ELEMENT_UPDATE_ACL', id: boardId, acl: { [eve.userId]: 31 } },
    { type: 'ELEMENTS_SELECTED', ids: [noteId] },
    { type: 'ELEMENTS_FORCE_REMOTE_DESELECT', ids: [noteId] },
    { type: 'ELEMENT_EDIT_START', id: noteId },
    { type: 'USER_ENABLE_EXPERIMENT', experimentName: 'aiAssistant' },
  ];
  const claims = {
    sync: true,
    user: { _id: ann.userId },
    userId: ann.userId,
    channels: [boardId, `${ann.userId}-PERSONAL`],
  };
  for (const attack of attacks) {
    expect(await eve.send({ ...attack, ...claims }), JSON.stringify(attack)).toMatchObject({ status: 403 });
  }
  for (const type of ['ELEMENTS_DESELECTED', 'ELEMENTS_DESELECT_ALL', 'USER_NAVIGATE', 'USER_UPDATE', 'INVENTED']) {
    await eve.send({ type, ids: [noteId], newBoardId: boardId, changes: { name: { givenName: 'X' } }, ...claims });
  }

  expect(dump()).toEqual(before);
  expect(stores.users.get(ann.userId)?.name?.givenName).toBe('Ada');
  expect(await ann.take()).toEqual([]);
});

it('answers malformed messages, says in the log what did not fit, and goes on', async ({ scene }) => {
  const { ann, boardId, noteId, newId } = scene;
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const malformed = [
    null,
    { type: 7 },
    { type: 'ELEMENT_UPDATE', updates: 'all' },
    batch([]),
    create('_not-an-id', boardId),
    create(newId(), boardId, 'SKELETON'),
    create(newId(), noteId),
    move(noteId, { parentId: boardId, section: 'DELETED' }),
    create(newId(), boardId, 'COMMENT_THREAD', { drawing: { width: 9, height: 9, svg: '<svg/>', paths: [null] } }),
    create(newId(), boardId, 'LINK', { url: 7 }),
    batch(update(noteId, { reactions: [null] })),
    { type: 'ELEMENT_DIFF_UPDATE', id: noteId, changes: {}, wholeText: { type: 'doc', content: [null] } },
  ];
  for (const message of malformed)
    expect(await ann.send(message), JSON.stringify(message)).toMatchObject({ status: 400 });
  expect(warn).toHaveBeenCalledTimes(malformed.length);
  expect(warn.mock.calls.join()).toContain('ELEMENT_UPDATE: 0: changes: reactions: 0: ');
  warn.mockRestore();
  expect(await ann.send({ ...create(newId(), boardId), content: null })).toEqual({ status: 200 });
  expect(await ann.send(update(noteId, { title: 'x' }))).toEqual({ status: 200 });
});

it('tells an edit that finds the disk full from a refused one, and takes it once there is room', async ({ scene }) => {
  const { ann, noteId, stores, stored } = scene;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const edit = { ...update(noteId, { title: 'x'.repeat(100_000) }), emissionId: 'large' };
  stores.db.get('PRAGMA max_page_count = 1');
  expect(await ann.send(edit)).toMatchObject({ status: 507 });

  stores.db.get('PRAGMA max_page_count = 1000000');
  expect(await ann.send(edit)).toEqual({ status: 200 });
  expect(stored(noteId)?.content?.title).toHaveLength(100_000);
});

it('has an edit from the future wait, and refuses one whose id says nothing', async ({ scene }) => {
  const { ann, boardId, stored } = scene;
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { now } = Date;
  const id = createElementId('000001', 1);
  const creation = { ...create(id, boardId), emissionId: 'future' };
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() - 3 * DAY);
  const answer = await ann.send(creation);
  expect(answer).toMatchObject({ status: 507, code: 'CLOCKS_APART' });
  expect(Math.abs((answer.time ?? 0) - Date.now())).toBeLessThan(MINUTE);
  expect(await ann.send(create('no id at all', boardId))).toMatchObject({ status: 400 });

  clock.mockRestore();
  expect(await ann.send(creation)).toEqual({ status: 200 });
  expect(stored(id)).toBeDefined();
});

it.each([
  ['packed', (text: string) => gzipSync(text)],
  ['plain', (text: string) => Buffer.from(text)],
])('puts a %s message together from pieces that come late, twice and cut elsewhere', async (_name, write) => {
  const pieces = createMessagePieces(1000);
  const action = { type: 'ELEMENT_UPDATE', title: 'tree' };
  const bytes = write(JSON.stringify(action));
  const size = bytes.length;
  const take = (start: number, end: number, userId = 'ann') =>
    pieces.take(userId, { messageId: 'm', start, size, bytes: bytes.subarray(start, end) });

  expect(await take(0, 10)).toEqual({ received: 10 });
  expect(await take(20, 30)).toEqual({ received: 10 });
  expect(await take(5, 20)).toEqual({ received: 20 });
  expect(await take(0, 0, 'bob')).toEqual({ received: 0 });
  expect(await take(0, 0)).toEqual({ received: 20 });
  expect(await take(20, size)).toEqual({ message: action });
  expect(await take(0, 0)).toEqual({ message: action });
  await expect(pieces.take('ann', { messageId: 'n', start: 0, size: 1001, bytes })).rejects.toThrow('too long');
});

it('keeps few unfinished messages of one person, and not much of all together', async () => {
  const pieces = createMessagePieces(1000);
  const take = (userId: string, messageId: number, start: number, length: number) =>
    pieces.take(userId, { messageId: String(messageId), start, size: 1000, bytes: Buffer.alloc(length) });

  for (let id = 0; id < 21; id++) await take('ann', id, 0, 1);
  expect([await take('ann', 20, 0, 0), await take('ann', 0, 0, 0)]).toEqual([{ received: 1 }, { received: 0 }]);

  await take('bob', 0, 0, 10);
  for (let person = 0; person < 9; person++) await take(`eve ${person}`, 0, 0, 900);
  expect([await take('bob', 0, 0, 0), await take('eve 0', 0, 0, 0)]).toEqual([{ received: 10 }, { received: 0 }]);
});

it('unpacks no more of a message than the largest one may hold', async () => {
  const bytes = gzipSync(JSON.stringify({ text: 'x'.repeat(100_000) }));
  const message = { messageId: 'm', start: 0, size: bytes.length, bytes };
  await expect(createMessagePieces(1000).take('ann', message)).rejects.toThrow('cannot be read');
});

it('reads no long message of one person again before the others have had their time', async ({ onTestFinished }) => {
  const pieces = createMessagePieces(1000);
  const message = '{"type":"ELEMENT_UPDATE"}';
  const bytes = gzipSync(message);
  const { parse: read } = JSON;
  const parse = vi.spyOn(JSON, 'parse').mockImplementation((text, reviver) => {
    // The test runner reads its own messages in this process too.
    if (text !== message) return read(text, reviver);
    const end = getWorkingTime() + 1500;
    while (getWorkingTime() < end);
  });
  onTestFinished(() => parse.mockRestore());
  const order: string[] = [];
  const take = async (userId: string) => {
    await pieces.take(userId, { messageId: 'm', start: 0, size: bytes.length, bytes });
    order.push(userId);
  };
  await take('ann');
  await Promise.all([take('ann'), take('bob')]);
  expect(order).toEqual(['ann', 'bob', 'ann']);
});

it('lets users change only their own profile and settings, and tells contacts only of the profile', async ({
  scene,
}) => {
  const { ann, annElsewhere, bob, stores } = scene;
  await ann.send({ type: 'USER_UPDATE', changes: { settings: { showGrid: true } } });
  const changes = { name: { givenName: 'Ann' }, settings: { pushCards: false } };
  await ann.send({ type: 'USER_UPDATE', changes: { ...changes, role: 'ADMIN', rootBoardId: bob.homeId } });

  const settings = { showGrid: true, pushCards: false };
  expect(stores.users.get(ann.userId)).toMatchObject({ role: 'USER', rootBoardId: ann.homeId, settings });
  expect((await annElsewhere.take()).at(-1)?.changes).toEqual(changes);
  expect((await bob.take()).map((action) => action.changes)).toEqual([{ name: changes.name }]);
});

it('takes no edit of a session that has ended, though its socket is still open', async ({ scene }) => {
  const { ann, noteId, stored, stores } = scene;
  for (const session of stores.sessions.getAllOfUser(ann.userId)) stores.sessions.end(session);
  await expect(ann.send(update(noteId, { title: 'late' }))).rejects.toThrow('disconnected');
  expect(stored(noteId)?.content?.title).not.toBe('late');
});

it('ends the session on LOGOUT, but not on one left over from an earlier session', async ({ scene }) => {
  const { ann, annElsewhere, request } = scene;
  await ann.send({ type: 'LOGOUT', deviceId: 'd', timestamp: 1, replay: true });
  expect((await request('users/me', ann)).status).toBe(200);

  expect(await ann.send({ type: 'LOGOUT', deviceId: 'd' })).toEqual({ status: 200 });
  await vi.waitFor(() => expect(annElsewhere.socket.connected).toBe(false));
  expect(await annElsewhere.take()).toMatchObject([{ type: 'LOGOUT', deviceId: 'd', remote: true }]);
  expect((await request('users/me', ann)).status).toBe(401);
});
