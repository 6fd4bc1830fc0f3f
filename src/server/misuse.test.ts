import { mkdtemp } from 'node:fs/promises';
import { join } from 'node:path';
import { range } from 'es-toolkit';
import { describe, expect, vi } from 'vitest';
import type { AppInitResponse } from '#common/api/usersApi.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { DAY, HOUR } from '#common/utils/timeUtil.ts';
import { startService } from './service.ts';
import {
  batch,
  create,
  inTrash,
  it,
  move,
  onCanvas,
  remove,
  type Scene,
  step,
  undo,
  update,
} from './testing/sharedBoard.ts';

const nest = (levels: number): object => (levels > 1 ? { a: nest(levels - 1) } : {});

it('refuses what is nested too deeply to be looked into later', async ({ scene }) => {
  const { ann, newId, homeId, request } = scene;
  const refused = { status: 400, code: 'BAD_REQUEST' };
  expect(await ann.send(create(newId(), homeId, 'IMAGE', { image: nest(600) }))).toMatchObject(refused);
  expect(await ann.send({ type: 'USER_UPDATE', changes: { settings: nest(600) } })).toMatchObject(refused);
  const report = { boardId: homeId, reason: 'SPAM', source: nest(600) };
  expect(await request('content-reports', { body: report })).toMatchObject({ status: 400 });
  expect(await ann.send(create(newId(), homeId, 'IMAGE', { image: nest(400) }))).toEqual({ status: 200 });
});

it('refuses a place in front of everything that could ever come', async ({ scene }) => {
  const { ann, noteId, boardId } = scene;
  const moveTo = (score: number) => {
    const location = onCanvas(boardId);
    return ann.send(move(noteId, { ...location, position: { ...location.position, score } }));
  };
  expect([await moveTo(1.7e308), await moveTo(-1e300)]).toMatchObject([{ status: 400 }, { status: 400 }]);
  expect(await moveTo(2 ** 53 + 65536)).toEqual({ status: 200 });
});

it('refuses a width that is no number, with which a board would vanish from its owner’s home', async ({ scene }) => {
  const { bob, boardId } = scene;
  expect(await bob.send(update(boardId, { width: 'x' }))).toMatchObject({ status: 400 });
  expect(await bob.send(update(boardId, { width: 20 }))).toEqual({ status: 200 });
});

it.for([
  ['a colour that passes for a part of the windows’ store', { color: { '@@__IMMUTABLE_MAP__@@': true } }],
  ['a line through a point that is none', { control: { x: { toString: 1 } } }],
  ['a table that only says how long it is', { tableContent: { data: [{ length: 1e9 }] } }],
  ['a drawing in a picture’s address', { image: { regular: 'data:image/svg+xml,<svg/>' } }],
] as const)('refuses %s, on which every window would fail', async ([, content], { scene }) => {
  expect(await scene.ann.send(update(scene.noteId, content))).toMatchObject({ status: 400 });
});

it('refuses a long name for an upload, of which the memory would keep every one', async ({ scene }) => {
  const { ann, noteId } = scene;
  expect(await ann.send(update(noteId, { uploadId: 'a'.repeat(90_000) }))).toMatchObject({ status: 400 });
  for (const uploadId of ['x7Gk2mQa', null])
    expect(await ann.send(update(noteId, { uploadId }))).toEqual({ status: 200 });
});

const writeInParts = (count: number, marks: number) => {
  const part = { type: 'text', text: '\u0301'.repeat(marks) };
  return { type: 'doc', content: [{ type: 'paragraph', content: range(count).map(() => part) }] };
};

it.for([
  ['a node that is none', { type: 'doc', content: [null, 5] }],
  ['a text that is a number', { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: 5 }] }] }],
  ['a mark that is none', { type: 'doc', content: [{ type: 'text', text: 'a', marks: [null] }] }],
  ['a block that is none', { blocks: [null], entityMap: {} }],
  ['a letter under thousands of marks', writeInParts(1, 50_000)],
  ['such a letter in parts', writeInParts(200, 250)],
] as const)('refuses %s, on which every window would fail', async ([, broken], { scene }) => {
  const { ann, newId, boardId, noteId, seed } = scene;
  const threadId = seed.add('COMMENT_THREAD', boardId);
  for (const action of [
    create(newId(), boardId, 'CARD', { textContent: broken }),
    update(noteId, { caption: broken }),
    { type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId, text: broken },
  ])
    expect(await ann.send(action)).toMatchObject({ status: 400 });
});

it('starts and serves everybody else although a stored record cannot be read', async ({ scene }) => {
  const { bob, boardId, noteId, seed, stores, settings, request } = scene;
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const thrownAway = { ...inTrash(boardId), position: { addedDate: 1, addedBy: bob.userId } };
  for (const [elementType, location] of [['IMAGE'], ['CARD', thrownAway], ['CARD']] as const) {
    const id = seed.add(elementType, boardId, location && { location });
    stores.db.run('UPDATE elements SET record = ? WHERE id = ?', '{"_id":', id);
  }

  expect(await request('users/me/trash', bob)).toMatchObject({ status: 200, body: { elements: {} } });
  expect(await request('users/me/trash', { ...bob, method: 'DELETE' })).toMatchObject({ status: 200 });
  const board = await request<{ elements: object }>(`elements/boards?ids=${boardId}`, bob);
  expect(Object.keys(board.body.elements)).toEqual([boardId, noteId]);
  expect(log).toHaveBeenCalledTimes(3);

  const dataDir = await mkdtemp(join(settings.dataDir, 'copy-'));
  stores.db.run('VACUUM INTO ?', join(dataDir, 'quorvine.sqlite'));
  const restarted = await startService({ ...settings, dataDir });
  await restarted.close();
});

const toText = (text: string) => ({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'text', text }] }],
});
const toTable = (rows: number, columns: number) => ({
  data: Array(rows).fill(Array(columns).fill({ value: '1234' })),
  colWidthsGU: Array(columns).fill(8),
});
const toDrawing = (strokes: number, points: number, point: unknown = [512.25, 384.5, 0.45]) => ({
  ...{ width: 1000, height: 1000, svg: '<svg></svg>' },
  paths: Array.from({ length: strokes }, (_, at) => ({
    ...{ id: `${at}`, size: 4, color: null },
    points: Array(points).fill(point),
  })),
});
const lists = (count: number) => Array(count).fill([]);

it.for([
  ['a text as long as a book', 'DOCUMENT', { textContent: toText('word '.repeat(200_000)) }, 200],
  ['two people’s largest table', 'TABLE', { tableContent: toTable(1000, 104) }, 200],
  ['ten minutes of drawing without a pause', 'SKETCH', { drawing: toDrawing(600, 120) }, 200],
  ['a text in a board', 'BOARD', { textContent: toText('word '.repeat(30_000)) }, 413],
  ['a table in a note', 'CARD', { tableContent: toTable(500, 50) }, 413],
  ['a table with more rows', 'TABLE', { tableContent: toTable(1001, 20) }, 413],
  ['strokes that are none', 'SKETCH', { drawing: toDrawing(600, 120, []) }, 413],
  ['a list in place of a text', 'CARD', { caption: lists(50_000) }, 413],
  ['a long title', 'CARD', { title: 'a'.repeat(101_000) }, 413],
  ['many lists in a field that nobody knows', 'CARD', { later: lists(40_000) }, 413],
] as const)('stores what hands can make: %s', async ([, elementType, content, status], { scene }) => {
  const { ann, homeId, newId, seed, stored } = scene;
  expect(await ann.send(create(newId(), homeId, elementType, content))).toMatchObject({ status });
  const id = seed.add(elementType, homeId);
  expect(await ann.send(update(id, content))).toMatchObject({ status });
  if (status === 200) return;

  // What was stored before there was a limit can still be changed.
  seed.change(id, { content: content as object });
  expect(await ann.send(update(id, { ...content, color: 'red' }))).toEqual({ status: 200 });
  expect(stored(id)?.content).toEqual({ ...content, color: 'red' });
});

it('refuses more at once than would leave others waiting, and boards that lie too deep', async ({ scene }) => {
  const { ann, newId, homeId, stored } = scene;
  const notes = (count: number) => Array.from({ length: count }, () => create(newId(), homeId));
  expect(await ann.send(batch(...notes(501)))).toMatchObject({ status: 413 });
  expect(await ann.send(batch(batch(...notes(300)), batch(...notes(300))))).toMatchObject({ status: 413 });
  expect(await ann.send({ type: 'ELEMENTS_SELECTED', ids: Array(501).fill(homeId) })).toMatchObject({ status: 413 });

  const image = { original: 'a'.repeat(300_000) };
  expect(await ann.send({ type: 'USER_UPDATE', changes: { image } })).toMatchObject({ status: 413 });
  const descendants = Array.from({ length: 10_000 }, (_, at) => ({
    originalElementId: `${at}`,
    newElementId: `${at}`,
  }));
  const request = {
    originalElementId: homeId,
    newElementId: newId(),
    newElementLocation: onCanvas(homeId),
    descendants,
  };
  expect(await ann.send({ type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [request] })).toMatchObject({ status: 413 });

  const [outer = '', ...inner] = Array.from({ length: 60 }, newId);
  const tower = (ids: string[]) => batch(...ids.map((id, index) => create(id, ids[index - 1] ?? homeId, 'BOARD')));
  const other = Array.from({ length: 60 }, newId);
  expect(await ann.send(tower([outer, ...inner]))).toEqual({ status: 200 });
  expect(await ann.send(tower(other))).toEqual({ status: 200 });
  expect(await ann.send(move(outer, onCanvas(other.at(-1) ?? '')))).toMatchObject({ status: 400 });
  const copy = { originalElementId: outer, newElementId: newId(), newElementLocation: onCanvas(other.at(-1) ?? '') };
  const copying = { type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [copy] };
  expect(await ann.send(copying)).toMatchObject({ status: 400 });
  expect(stored(outer)?.location?.parentId).toBe(homeId);
});

describe('what one person adds in a day', () => {
  const getAdded = ({ stores, ann }: Scene) =>
    stores.db.get<{ length: number }>('SELECT length FROM added_lengths WHERE user_id = ?', ann.userId)?.length ?? 0;
  const copy = (originalElementId: string, newElementId: string, parentId: string) => ({
    type: 'ELEMENT_DUPLICATE_CONTENTS',
    elements: [{ originalElementId, newElementId, newElementLocation: onCanvas(parentId) }],
  });

  it('counts with its copies, also when it is thrown away', async ({ scene }) => {
    const { ann, homeId, newId } = scene;
    const id = newId();
    await ann.send(create(id, homeId, 'CARD', { textContent: 'a'.repeat(1e6) }));
    for (const copyId of [newId(), newId()]) {
      expect(await ann.send(copy(id, copyId, homeId))).toEqual({ status: 200 });
      expect(await ann.send(move(copyId, inTrash(homeId)))).toEqual({ status: 200 });
    }
    expect(getAdded(scene)).toBeGreaterThan(3e6);
    expect(getAdded(scene)).toBeLessThan(6e6);
  });

  it('has an end: copies are refused, edits wait in their window, and all can be thrown away', async ({ scene }) => {
    const { ann, bob, boardId, noteId, secretId, homeId, newId, stores, request } = scene;
    const today = Math.floor(Date.now() / DAY);
    stores.db.run('INSERT OR REPLACE INTO added_lengths VALUES (?, ?, ?)', ann.userId, today, 1e9);
    const copying = copy(noteId, newId(), homeId);
    expect(await ann.send(copying)).toMatchObject({ status: 413 });
    expect(await request('elements/duplicate', { ...ann, body: copying })).toMatchObject({ status: 413 });
    for (const edit of [update(noteId, { title: 'a' }), create(newId(), homeId), move(noteId, onCanvas(homeId))])
      expect(await ann.send(batch(edit))).toMatchObject({ status: 507 });
    expect(await ann.send({ type: 'USER_ACTIVITY_HEARTBEAT' })).toEqual({ status: 200 });
    expect(await ann.send(batch(move(noteId, inTrash(boardId)), remove(secretId)))).toEqual({ status: 200 });
    expect(await bob.send(create(newId(), boardId))).toEqual({ status: 200 });

    stores.db.run('UPDATE added_lengths SET day = day - 1');
    expect(await ann.send(create(newId(), homeId, 'CARD', { textContent: 'a'.repeat(1e5) }))).toEqual({ status: 200 });
    expect(getAdded(scene)).toBeLessThan(1e6);
  });
});

it('comes with all boards of a large home, however much others have shared', async ({ scene }) => {
  const { ann, bob, homeId, seed, stores, request } = scene;
  const acl = { [ann.userId]: PERMISSION_VALUES.READ_ONLY, [bob.userId]: PERMISSION_VALUES.OWNER };
  const title = 'a'.repeat(900_000);
  const ids = stores.db.transaction(() => {
    for (let count = 0; count < 40; count++) seed.add('BOARD', bob.homeId, { acl, content: { title } });
    return Array.from({ length: 300 }, () => seed.add('BOARD', homeId, { acl: { [ann.userId]: 31 } }));
  });
  const { body } = await request<AppInitResponse>('users/me/app-init', ann);
  expect(Object.keys(body.elements)).toEqual(expect.arrayContaining([homeId, ...ids]));
  expect(JSON.stringify(body).length).toBeLessThan(40e6);
});

it('refuses to go through the same contents again and again', async ({ scene }) => {
  const { ann, eve, boardId, homeId, seed, stores, stored } = scene;
  const [outerId, otherId] = [seed.add('BOARD', homeId), seed.add('BOARD', homeId)];
  const innerId = seed.add('BOARD', outerId);
  stores.db.transaction(() => Array.from({ length: 400 }, () => seed.add('CARD', innerId)));
  const repeat = (getAction: (index: number) => object) =>
    batch(...Array.from({ length: 60 }, (_, at) => getAction(at)));
  const refused = { status: 413 };

  const places = [boardId, otherId];
  expect(await ann.send(repeat((at) => move(outerId, onCanvas(places[at % 2] ?? ''))))).toMatchObject(refused);
  expect(await ann.send(repeat(() => ({ ...remove(outerId), isUndoOrRedo: true })))).toMatchObject(refused);
  expect(stored(outerId)?.location?.parentId).toBe(homeId);

  const some = batch(...Array.from({ length: 10 }, (_, at) => move(outerId, onCanvas(places[at % 2] ?? ''))));
  expect(await ann.send(some)).toEqual({ status: 200 });

  // There, the board would get Eve as an editor, who may not see to that.
  const givenId = seed.add('BOARD', eve.homeId, { acl: { [ann.userId]: 31, [eve.userId]: 15 } });
  seed.change(outerId, { acl: { [ann.userId]: 31 }, location: { parentId: eve.homeId, section: 'CANVAS' } });
  const heldBack = move(outerId, onCanvas(givenId));
  expect(await eve.send(heldBack)).toEqual({ status: 200, leftOutIds: [outerId] });
  expect(await eve.send(repeat(() => heldBack))).toMatchObject(refused);
});

it('refuses to take along more in lists than others can wait for', async ({ scene }) => {
  const { ann, boardId, homeId, seed, stores, stored } = scene;
  // Each element counts for a thousand, or this would take as long as it should not.
  const { countOffBoards } = stores.elements;
  vi.spyOn(stores.elements, 'countOffBoards').mockImplementation((...args) => 1000 * countOffBoards(...args));
  const add = (type: 'COLUMN' | 'BOARD', count: number) => {
    const id = seed.add(type, homeId);
    for (let at = 0; at < count; at++) seed.add('CARD', id);
    return id;
  };
  const [longId, shortId, fullId] = [add('COLUMN', 11), add('COLUMN', 9), add('BOARD', 11)];
  const deletedIds = Array.from({ length: 9 }, () => seed.add('CARD', shortId));
  for (const id of deletedIds) seed.move(id, shortId, 'DELETED');
  for (const place of [onCanvas(boardId), inTrash(homeId)])
    expect(await ann.send(move(longId, place))).toMatchObject({ status: 413 });
  const toList = { type: 'ELEMENT_SET_TYPE', id: fullId, elementType: 'COLUMN' };
  expect(await ann.send(toList)).toMatchObject({ status: 413 });
  for (const id of [shortId, fullId]) expect(await ann.send(move(id, onCanvas(boardId)))).toEqual({ status: 200 });
  expect([longId, shortId, fullId].map((id) => stored(id)?.location?.parentId)).toEqual([homeId, boardId, boardId]);
  expect(deletedIds.map(stores.elements.getNearestBoardId)).toEqual(Array(9).fill(boardId));
});

it('deletes and brings back no more at once than others can wait for', async ({ scene }) => {
  const { ann, homeId, seed, stores, stored, removeWhole } = scene;
  // Each element counts for a thousand, or this would take as long as it should not.
  const { countWithin } = stores.elements;
  vi.spyOn(stores.elements, 'countWithin').mockImplementation((...args) => 1000 * countWithin(...args));
  const [longId, shortId] = [11, 10].map((count) => {
    const id = seed.add('BOARD', homeId);
    for (let at = 0; at < count; at++) seed.add('CARD', id);
    return id;
  });
  const toTrash = { type: 'ELEMENT_MOVE_MULTI', moves: [{ id: longId, location: inTrash(homeId), knownWork: [] }] };
  expect(await ann.send(toTrash)).toEqual({ status: 200, leftOutIds: [longId] });
  for (const id of [longId, shortId]) expect(await ann.send(removeWhole(id))).toEqual({ status: 200 });
  expect([longId, shortId].map((id) => stored(id)?.location?.section)).toEqual(['TRASH', 'DELETED']);

  const bringBack = create(shortId, homeId, 'BOARD');
  stores.db.run(
    `INSERT INTO deletions (element_id, deleted_with, section)
     WITH RECURSIVE counted (at) AS (SELECT 1 UNION SELECT at + 1 FROM counted WHERE at < 10000)
     SELECT 'more' || at, ?, 'CANVAS' FROM counted`,
    shortId,
  );
  expect(await ann.send(bringBack)).toMatchObject({ status: 413 });
  stores.db.run("DELETE FROM deletions WHERE element_id LIKE 'more%'");
  expect(await ann.send(bringBack)).toEqual({ status: 200 });
  expect(stores.elements.getChildren(shortId)).toHaveLength(10);
});

it('does not ask of each board that goes to a crowd for each person there', async ({ scene }) => {
  const { ann, eve, seed, stores, stored } = scene;
  const crowd = Array.from({ length: 50 }, (_, at) => [`6b34f000aaaaaaaaaaaaaa${at + 10}`, 15]);
  const crowdedId = seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31, ...Object.fromEntries(crowd) } });
  const ofAnn = { acl: { [ann.userId]: 31 } };
  const id = seed.add('BOARD', eve.homeId, ofAnn);
  for (let count = 0; count < 30; count++) seed.add('BOARD', id, ofAnn);
  const read = vi.spyOn(stores.elements, 'get');
  expect(await eve.send(move(id, onCanvas(crowdedId)))).toEqual({ status: 200 });
  expect(stored(id)?.location?.parentId).toBe(crowdedId);
  expect(read.mock.calls.length).toBeLessThan(1000);
});

it('reads of the log what an undo or a return needs, however much it holds', async ({ scene }) => {
  const { ann, boardId, homeId, noteId, seed, stores } = scene;
  const id = seed.add('BOARD', homeId);
  for (let count = 0; count < 30; count++) {
    await ann.send({ ...update(noteId, { title: `${count}`.repeat(20_000) }), ...step });
    for (const placeId of [boardId, homeId]) await ann.send(move(id, onCanvas(placeId)));
  }
  const [readRows, readRow] = [vi.spyOn(stores.db, 'all'), vi.spyOn(stores.db, 'get')];
  stores.editLog.getReplaced(noteId, { userId: ann.userId, clientId: step.user.clientId, step: step.step });
  expect(stores.editLog.listNotedSinceOthers(id, ann.userId, 'origin').length).toBeLessThan(30);
  const results = [readRows, readRow].flatMap(({ mock }) => mock.results.map(({ value }) => value));
  expect(JSON.stringify(results).length).toBeLessThan(100_000);

  const addLeftOut = (cells: object) =>
    stores.editLog.add({ userId: ann.userId }, { id: noteId, fields: [], isWork: false }, { ...cells });
  for (let count = 0; count < 30; count++) addLeftOut({ cell: { value: 'a'.repeat(100_000) } });
  addLeftOut({ last: { value: 'b' } });
  const leftOut = stores.editLog.listLeftOutCells(noteId, ann.userId);
  expect(leftOut.length).toBeLessThan(30);
  expect(leftOut).toContainEqual({ last: { value: 'b' } });
});

it('refuses to read a large element again and again, and to store one that is too large', async ({ scene }) => {
  const { ann, homeId, seed, stores, stored } = scene;
  // Each character counts for a hundred, or this would take as long as it should not.
  const { getReadLength } = stores.elements;
  vi.spyOn(stores.elements, 'getReadLength').mockImplementation(() => 100 * getReadLength());
  const id = seed.add('CARD', homeId, { content: { textContent: 'a'.repeat(1e5) } });
  const repeat = (count: number) =>
    batch(...Array.from({ length: count }, (_, at) => move(id, onCanvas(homeId, at + 1))));
  expect(await ann.send(repeat(3))).toEqual({ status: 200 });
  expect(await ann.send(repeat(30))).toMatchObject({ status: 413 });
  expect(stored(id)?.location?.position?.x).toBe(3);

  const text = 'a'.repeat(17e6);
  expect(() => seed.change(id, { content: { textContent: text } })).toThrow('too much');
  const comment = { _id: 'cm_1', threadId: id, userId: ann.userId, createdAt: 1, text };
  expect(() => stores.comments.save({ comment, isDeleted: false })).toThrow('too much');
});

it('reads a long list, many synced copies and the contents of a board once, whatever one message asks of them', async ({
  scene,
}) => {
  const { ann, boardId, homeId, noteId, newId, seed, stores } = scene;
  const [listId, outerId] = [seed.add('COLUMN', homeId), seed.add('BOARD', homeId)];
  stores.db.transaction(() => {
    for (let count = 0; count < 500; count++) {
      seed.add('CARD', listId, { location: { parentId: listId, section: 'INBOX' } });
      seed.add('CLONE', homeId, { content: { linkTo: noteId } });
      seed.add('CARD', outerId);
    }
  });
  const readRows = vi.spyOn(stores.db, 'all');
  const unscored = { parentId: listId, section: 'INBOX' };
  const actions: (() => object)[] = [
    () => ({ ...create(newId(), listId), location: unscored }),
    () => create(newId(), homeId, 'CLONE', { linkTo: noteId }),
    () => update(noteId, { title: 'a' }),
  ];
  for (const getAction of actions)
    expect(await ann.send(batch(...Array.from({ length: 100 }, getAction)))).toEqual({ status: 200 });
  const moves = Array.from({ length: 100 }, () => ({ id: outerId, location: onCanvas(boardId) }));
  expect(await ann.send({ type: 'ELEMENT_MOVE_MULTI', moves })).toEqual({ status: 200 });

  const count = readRows.mock.results.reduce((sum, { value }) => sum + value.length, 0);
  expect(count).toBeLessThan(10_000);
});

it('does not look up each element of a large trash for who may see or empty it', async ({ scene }) => {
  const { ann, bob, boardId, seed, stores, request } = scene;
  seed.grant(boardId, bob.userId, ACCESS_BITS.READ);
  const position = { addedDate: 1, addedBy: ann.userId };
  stores.db.transaction(() => {
    for (let count = 0; count < 300; count++)
      seed.add('CARD', boardId, { location: { ...inTrash(boardId), position } });
    for (let count = 0; count < 300; count++) {
      const readId = seed.add('BOARD', bob.homeId);
      stores.history.recordView(ann.userId, readId, 1, seed.publish(readId).id);
    }
  });
  const lookUp = vi.spyOn(stores.db, 'get');
  const refresh = `elements/boards?ids=${boardId}&afterTimestamp=1`;
  const counts = [];
  for (const account of [ann, bob])
    counts.push(Object.keys((await request<{ elements: object }>(refresh, account)).body.elements).length);
  await request('users/me/trash/shortcut-targets', ann);
  expect(counts).toEqual([302, 2]);
  expect(lookUp.mock.calls.length).toBeLessThan(300);
});

it('does not look up each of the many who have read a board by its link, to delete a note there', async ({ scene }) => {
  const { ann, boardId, noteId, seed, stores, stored, removeWhole } = scene;
  const link = seed.publish(boardId);
  for (let count = 0; count < 300; count++) stores.history.recordView(`reader ${count}`, boardId, 1, link.id);
  const deletion = removeWhole(noteId);
  const read = vi.spyOn(stores.elements, 'get');
  expect(await ann.send(deletion)).toEqual({ status: 200 });
  expect(read.mock.calls.length).toBeLessThan(300);
  expect(stored(noteId)?.location?.section).toBe('DELETED');
});

it('looks up once for an undo by which links somebody has come who has worked in many places', async ({ scene }) => {
  const { ann, bob, eve, boardId, homeId, seed, stores } = scene;
  for (let count = 0; count < 100; count++) {
    const readId = seed.add('BOARD', ann.homeId);
    stores.history.recordView(bob.userId, readId, 1, seed.publish(readId).id);
  }
  const otherId = seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [bob.userId]: 15, [eve.userId]: 1 } });
  const id = seed.add('BOARD', boardId);
  for (let count = 0; count < 10; count++)
    await bob.send(update(seed.add('CARD', seed.add('BOARD', id)), { title: 'Oak' }));
  await ann.send({ ...move(id, onCanvas(otherId)), ...step });
  const lookUp = vi.spyOn(stores.permissions, 'getActive');
  expect(await ann.send(undo(move(id, onCanvas(boardId))))).toEqual({ status: 200 });
  expect(lookUp.mock.calls.length).toBeLessThan(500);
});

it('does not apply a part of what it has already stored as a whole', async ({ scene }) => {
  const { ann, noteId, stored } = scene;
  await ann.send({ ...update(noteId, { title: 'first' }), emissionId: 'whole' });
  await ann.send(update(noteId, { title: 'second' }));
  const part = { ...update(noteId, { title: 'first' }), emissionId: 'whole.0', partOf: 'whole' };
  expect(await ann.send(part)).toEqual({ status: 200 });
  expect(stored(noteId)?.content?.title).toBe('second');
});

it('tells a window what has changed although the clock was set back', async ({ scene }) => {
  const { bob, ann, boardId, noteId, request } = scene;
  const load = async (since = '') => {
    const { headers, body } = await request<{ ids: string[] }>(`elements/boards?ids=${boardId}${since}`, bob);
    return { ids: body.ids, time: headers.get('quorvine-com-data-fetched-time') };
  };
  const { time } = await load();
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() - HOUR);
  await ann.send(update(noteId, { title: 'news' }));
  expect(await load(`&afterTimestamp=${time}`)).toEqual({ ids: [noteId], time });
  vi.restoreAllMocks();
});

it('lets commenters do nothing in a trash that they cannot empty', async ({ scene }) => {
  const { bob, boardId, newId, seed, stored } = scene;
  seed.grant(boardId, bob.userId, ACCESS_BITS.READ | ACCESS_BITS.FEEDBACK);
  const [noteId, innerId] = (['CARD', 'BOARD'] as const).map((type) => seed.add(type, boardId));
  const react = (id: string) => update(id, {}, { updateType: 'REACTION', reactionLatest: { emojiCode: '1f44d' } });
  expect(await bob.send(react(noteId))).toEqual({ status: 200 });
  expect(await bob.send(create(newId(), innerId, 'COMMENT_THREAD'))).toEqual({ status: 200 });

  for (const id of [noteId, innerId]) seed.change(id, { location: inTrash(boardId) });
  expect(await bob.send({ ...react(noteId), emissionId: 'again' })).toMatchObject({ status: 403 });
  expect(await bob.send(create(newId(), innerId, 'COMMENT_THREAD'))).toMatchObject({ status: 403 });
  expect(stored(noteId)?.content?.reactions).toHaveLength(1);
});

it('lets others work while it tells many people of many comments', async ({ scene }) => {
  const { ann, boardId, newId, seed, stores } = scene;
  const memberIds = Array.from({ length: 60 }, newId);
  for (const _id of memberIds) stores.users.add({ _id });
  seed.change(boardId, { acl: { [ann.userId]: 31, ...Object.fromEntries(memberIds.map((id) => [id, 15])) } });
  const threadId = seed.add('COMMENT_THREAD', boardId);
  const comments = Array.from({ length: 50 }, () => ({
    ...{ type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId },
    text: { type: 'doc', content: [] },
  }));
  const countTold = () => stores.notifications.getUnviewed(memberIds.at(-1) ?? '')[0]?.details?.commentCount ?? 0;

  expect(await ann.send(batch(...comments))).toEqual({ status: 200 });
  while (stores.notifications.getUnviewed(memberIds[0] ?? '').length === 0) await new Promise(setImmediate);
  expect(countTold()).toBeLessThan(50);
  await expect.poll(countTold, { timeout: 10_000 }).toBe(50);
});

it('answers a search before the many that somebody else has asked for', async ({ scene }) => {
  const { ann, bob, boardId, seed, stores, request } = scene;
  stores.db.transaction(() => {
    for (let count = 0; count < 3000; count++) seed.add('CARD', boardId, { content: { textContent: 'note' } });
  });
  await stores.searchIndex.catchUp();
  let count = 0;
  const all = Array.from({ length: 40 }, () => request('elements/search?query=note', ann).then(() => count++));
  await Promise.race(all);
  await request('elements/search?query=note', bob);
  const countBefore = count;
  await Promise.all(all);
  expect(countBefore).toBeLessThan(30);
});

it.for([
  ['one person', 1],
  ['a whole class', 30],
] as const)('begins the requests of %s one at a time, so that others get their turn', async ([, count], { scene }) => {
  const { boardId, newId, seed, stores, request } = scene;
  stores.db.transaction(() => Array.from({ length: 1500 }, () => seed.add('CARD', boardId)));
  const people = await Promise.all(
    Array.from({ length: count }, async () => {
      const _id = newId();
      stores.users.add({ _id });
      seed.grant(boardId, _id, ACCESS_BITS.READ);
      return { token: await stores.sessions.start(_id, 'LOGIN', null, {}) };
    }),
  );
  const begun = vi.spyOn(stores.elements, 'getNearestBoardId');
  const all = Promise.all(
    Array.from({ length: 60 }, (_, at) => request(`elements/boards?ids=${boardId}`, people[at % count])),
  );
  let most = 0;
  for (let last = 0; last < 60; last = begun.mock.calls.length) {
    await new Promise(setImmediate);
    most = Math.max(most, begun.mock.calls.length - last);
  }
  await all;
  expect(most).toBeLessThan(3);
});

it.for([
  ['texts', (id: string) => update(id, { textContent: { type: 'doc', content: [{ type: 'paragraph' }] } })],
  ['moves', (id: string, { homeId }: Scene) => move(id, onCanvas(homeId))],
] as const)(
  'refuses to go on with %s that take long, one after the other, for as long as somebody likes',
  async ([, getAction], { scene }) => {
    const { ann, noteId, stored } = scene;
    const before = stored(noteId);
    let now = 0;
    // Each look at the clock takes half a second.
    vi.spyOn(performance, 'now').mockImplementation(() => (now += 500));
    const repeat = (count: number) => batch(...Array.from({ length: count }, () => getAction(noteId, scene)));
    expect(await ann.send(repeat(20))).toMatchObject({ status: 413 });
    const moves = Array.from({ length: 20 }, () => ({ id: noteId, location: onCanvas(scene.homeId) }));
    expect(await ann.send({ type: 'ELEMENT_MOVE_MULTI', moves })).toMatchObject({ status: 413 });
    expect(stored(noteId)).toEqual(before);
    expect(await ann.send(repeat(5))).toEqual({ status: 200 });
    vi.restoreAllMocks();
  },
);

describe('a board that somebody fills', () => {
  const comment = (newId: () => string, threadId: string, length: number) => ({
    type: 'COMMENTS_ADD',
    _id: `cm_${newId()}`,
    threadId,
    text: { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: 'a'.repeat(length) }] }] },
  });
  const full = { status: 413 };

  const fill = (newId: () => string, threadId: string, length: number) =>
    batch(...Array.from({ length: length / 1e5 }, () => comment(newId, threadId, 99_500)));

  it('takes no more than a few million characters of those who may only comment', async ({ scene }) => {
    const { ann, newId, seed, boardId } = scene;
    const [first, second] = [newId(), newId()];
    for (const id of [first, second]) await ann.send(create(id, boardId, 'COMMENT_THREAD'));

    expect(await ann.send(fill(newId, first, 3e6))).toEqual({ status: 200 });
    expect(await ann.send(fill(newId, second, 3e6))).toMatchObject(full);
    const annotation = { content: { caption: 'a'.repeat(12e6) } };
    seed.add('ANNOTATION', boardId, annotation);
    expect(() => seed.add('ANNOTATION', boardId, annotation)).toThrow('full');

    // What they have filled is theirs alone, and gone with the thread.
    expect(await ann.send(create(newId(), boardId))).toEqual({ status: 200 });
    expect(await ann.send(move(first, inTrash(boardId)))).toEqual({ status: 200 });
    expect(await ann.send(fill(newId, second, 3e6))).toEqual({ status: 200 });
    expect(await ann.send(move(first, onCanvas(boardId)))).toMatchObject(full);
  });

  it('leaves three quarters of the room for comments to the others, whatever one of them sends', async ({ scene }) => {
    const { ann, bob, eve, newId, seed, boardId, stored } = scene;
    for (const { userId } of [bob, eve]) seed.grant(boardId, userId, PERMISSION_VALUES.READ_AND_FEEDBACK);
    const [threadId, longThreadId] = [newId(), newId()];
    await ann.send(create(threadId, boardId, 'COMMENT_THREAD'));
    await ann.send(fill(newId, threadId, 12e5));
    expect(await eve.send(comment(newId, threadId, 100_001))).toMatchObject({ status: 413, code: 'BAD_REQUEST' });
    expect(await eve.send(fill(newId, threadId, 9e5))).toEqual({ status: 200 });
    expect(await eve.send(fill(newId, threadId, 2e5))).toMatchObject(full);
    const copyOf = (originalElementId: string) => ({
      type: 'ELEMENT_DUPLICATE_CONTENTS',
      elements: [{ originalElementId, newElementId: newId(), newElementLocation: onCanvas(boardId) }],
    });
    expect(await eve.send(copyOf(threadId))).toMatchObject(full);
    await eve.send(create(longThreadId, eve.homeId, 'COMMENT_THREAD'));
    await eve.send(fill(newId, longThreadId, 2e5));
    expect(await eve.send(move(longThreadId, onCanvas(boardId)))).toMatchObject(full);
    expect(await bob.send(fill(newId, threadId, 9e5))).toEqual({ status: 200 });

    const drawn = (id: string, length: number) => update(id, { caption: 'a'.repeat(length) });
    const [hostsId, ownId, bobsId] = [newId(), newId(), newId()];
    await ann.send(create(hostsId, boardId, 'ANNOTATION'));
    await eve.send(create(ownId, boardId, 'ANNOTATION'));
    await bob.send(create(bobsId, boardId, 'ANNOTATION'));
    expect(await ann.send(drawn(hostsId, 6e6))).toEqual({ status: 200 });
    expect(await eve.send(move(hostsId, onCanvas(boardId, 7)))).toEqual({ status: 200 });
    expect(await eve.send(drawn(ownId, 3e6))).toEqual({ status: 200 });
    expect(await eve.send(drawn(bobsId, 3e6))).toMatchObject(full);
    expect(await eve.send(drawn(hostsId, 9e6))).toMatchObject(full);
    expect(await bob.send(drawn(bobsId, 4e6))).toEqual({ status: 200 });
    expect(stored(hostsId)?.location?.position?.x).toBe(7);
  });

  it('counts nothing that was refused or has gone', async ({ scene }) => {
    const { ann, boardId, newId, seed } = scene;
    const [first = '', second = ''] = Array.from({ length: 2 }, () => seed.add('COMMENT_THREAD', boardId));
    expect(await ann.send(fill(newId, first, 6e6))).toMatchObject(full);
    expect(await ann.send(fill(newId, first, 3e6))).toEqual({ status: 200 });
    expect(await ann.send(move(first, inTrash(boardId)))).toEqual({ status: 200 });
    expect(await ann.send(fill(newId, second, 3e6))).toEqual({ status: 200 });
  });

  it('is measured once, however many of its elements are changed and moved', async ({ scene }) => {
    const { ann, boardId, homeId, newId, seed, stores } = scene;
    const ids = Array.from({ length: 100 }, () => seed.add('CARD', boardId));
    const long = { content: { textContent: 'ä'.repeat(7e6) } };
    for (let count = 0; count < 7; count++) seed.add('CARD', boardId, long);
    expect(() => seed.add('CARD', boardId, long)).toThrow('full');

    const lookUp = vi.spyOn(stores.db, 'get');
    const moves = ids.flatMap((id) => [
      { id, location: onCanvas(homeId) },
      { id, location: onCanvas(boardId, 5) },
    ]);
    expect(await ann.send({ type: 'ELEMENT_MOVE_MULTI', moves })).toEqual({ status: 200 });
    const texts = ids.flatMap((id) => [update(id, { title: 'a'.repeat(9000) }), update(id, { title: '' })]);
    expect(await ann.send(batch(...texts))).toEqual({ status: 200 });
    expect(lookUp.mock.calls.filter(([sql]) => /sum\(.*board_id = \?/s.test(sql)).length).toBeLessThan(5);
    expect(await ann.send(create(newId(), boardId, 'CARD', { textContent: 'a'.repeat(3e6) }))).toMatchObject(full);
  });

  it('keeps no synced copy in step whose right has ended', async ({ scene }) => {
    const { ann, bob, homeId, noteId, seed, stored } = scene;
    seed.change(noteId, { content: { textContent: 'a'.repeat(1e6) } });
    const clone = { content: { linkTo: noteId }, meta: { creator: bob.userId } };
    const cloneId = seed.add('CLONE', bob.homeId, clone);
    const long = { content: { textContent: 'ä'.repeat(7e6) } };
    for (let count = 0; count < 7; count++) seed.add('CARD', bob.homeId, long);
    seed.add('CARD', bob.homeId, { content: { textContent: 'a'.repeat(1.5e6) } });

    expect(await ann.send(move(noteId, onCanvas(homeId)))).toEqual({ status: 200 });
    expect(stored(cloneId)?.elementType).toBe('CARD');
  });

  it('opens without the longest comments where it was filled before there was a limit', async ({ scene }) => {
    const { ann, newId, seed, boardId, stores, request } = scene;
    const threadId = seed.add('COMMENT_THREAD', boardId);
    const ids = [4e6, 10, 4e6, 4e6].map((length) => {
      const { _id, text } = comment(newId, threadId, length);
      const record = JSON.stringify({ _id, threadId, userId: ann.userId, text });
      stores.db.run('INSERT INTO comments (id, thread_id, deleted, record) VALUES (?, ?, 0, ?)', _id, threadId, record);
      return _id;
    });
    const { body } = await request<{ comments: object }>(`elements/boards?ids=${boardId}`, ann);
    expect(Object.keys(body.comments)).toEqual([ids[1]]);
    expect(await ann.send(move(threadId, onCanvas(boardId, 5)))).toEqual({ status: 200 });
    expect(await ann.send(remove(threadId))).toEqual({ status: 200 });
  });
});
