import { it as baseIt } from 'vitest';
import { getTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { getCommentWork, getCopyMark, getHandWork } from '#common/elements/utils/handWork.ts';
import { getDescendants } from '../app/components/elementChanges/elementWrites.ts';
import { makeNewId, startTestService, type TestService } from './testService.ts';
import { connectSocket } from './testSocket.ts';

/** Ann owns a board with a note and shares it with Bob. Her home, with a secret note, is hers alone. Eve is a stranger. */
async function createScene(service: TestService) {
  const { seed, stores, origin } = service;
  const accounts = await Promise.all([service.signUp(), service.signUp(), service.signUp()]);
  const [annAccount, bobAccount, eveAccount] = accounts;
  const homeId = annAccount.homeId;
  const boardId = seed.add('BOARD', homeId, { acl: { [annAccount.userId]: 31, [bobAccount.userId]: 15 } });
  const noteId = seed.add('CARD', boardId, { content: { textContent: 'shared' } });
  const secretId = seed.add('CARD', homeId, { content: { textContent: 'secret' } });

  // Everybody asks for everything: what arrives is up to the service.
  const channels = [
    ...[boardId, ...accounts.map((account) => account.homeId)].flatMap((id) => [id, `${id}-LIVE`]),
    ...accounts.flatMap(({ userId }) => [userId, `${userId}-PERSONAL`]),
  ];
  const connect = async (account: typeof annAccount) => ({
    ...account,
    ...(await connectSocket(origin, account, channels)),
  });
  const [ann, annElsewhere, bob, eve] = await Promise.all([
    connect(annAccount),
    connect(annAccount),
    connect(bobAccount),
    connect(eveAccount),
  ]);
  const clients = [ann, annElsewhere, bob, eve];
  await Promise.all(clients.map((client) => client.take()));

  return {
    ...service,
    ann,
    annElsewhere,
    bob,
    eve,
    clients,
    homeId,
    boardId,
    noteId,
    secretId,
    newId: makeNewId,
    stored: stores.elements.get,
    /** Deletes an element as an undo deletes a copy that nobody has touched: with all that lies in it. */
    removeWhole(id: string) {
      for (const element of getDescendants(stores.elements, id)) {
        const copyMark = getCopyMark(id, getHandWork(element));
        stores.elements.save({ ...element, meta: { ...element.meta, copyMark } });
      }
      for (const { comment, isDeleted } of stores.comments.getOfThread(id)) {
        const copyMark = getCopyMark(id, getCommentWork(comment));
        stores.comments.save({ comment: { ...comment, copyMark }, isDeleted });
      }
      return { ...remove(id), knownWork: getWork(stores.elements.get(id)) };
    },
  };
}

export type Scene = Awaited<ReturnType<typeof createScene>>;

export const it = baseIt.extend<{ scene: Scene }>({
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads a fixture's needs from this pattern
  scene: async ({}, use) => {
    const service = await startTestService();
    const scene = await createScene(service);
    await use(scene);
    for (const { socket } of scene.clients) socket.close();
    await service.close();
  },
});

export const onCanvas = (parentId: string, x = 0) => ({ parentId, section: 'CANVAS', position: { x, y: 0 } });
export const inTrash = (boardId: string) => ({
  parentId: getTrashId(boardId),
  section: 'TRASH' as const,
  position: { addedDate: 1 },
});

export const batch = (...payload: object[]) => ({ type: 'BATCH_ACTION_TYPE', payload, sync: true });

/** What a window adds to the actions of a step, and how it sends what takes that step back. */
export const step = { step: 7, user: { clientId: 'window' } };
export const undo = (...actions: object[]) => ({
  ...batch(...actions.map((each) => ({ ...each, ...step }))),
  ...step,
  isReplay: true,
});

export const remove = (id: string) => ({ type: 'ELEMENT_DELETE', id });
export const move = (id: string, location: object) => ({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location }] });

export const create = (id: string, parentId: string, elementType = 'CARD', content = {}) => ({
  type: 'ELEMENT_CREATE',
  id,
  elementType,
  location: onCanvas(parentId),
  content,
});

export const update = (id: string, changes: object, fields = {}) => ({
  type: 'ELEMENT_UPDATE',
  updates: [{ id, changes, ...fields }],
});
