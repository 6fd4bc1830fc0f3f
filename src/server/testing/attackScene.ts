import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import type { Route } from '../app/http/route.ts';
import { startTestService } from './testService.ts';
import { connectSocket } from './testSocket.ts';

const SECRET = 'classified';

/** Who tries, in the order of the answers. The last one may edit a board that lies on the attacked one. */
export const ATTACKERS = ['nobody', 'stranger', 'reader', 'linkVisitor', 'formerEditor', 'innerEditor'] as const;
type Attacker = (typeof ATTACKERS)[number];

/** A board with a secret on it, and people who hold less and less of it. Every one of them knows all ids. */
export async function createAttackScene() {
  const service = await startTestService();
  const { seed, stores, origin } = service;
  const newId = stores.ids.nextElementId;
  const owner = await service.signUp();
  const [stranger, reader, linkVisitor, formerEditor, innerEditor] = await Promise.all([
    service.signUp(),
    service.signUp(),
    service.signUp(),
    service.signUp(),
    service.signUp(),
  ]);
  const people = { stranger, reader, linkVisitor, formerEditor, innerEditor };

  const acl = { [owner.userId]: 31, [reader.userId]: 1, [formerEditor.userId]: 15 };
  const boardId = seed.add('BOARD', owner.homeId, { content: { title: SECRET }, acl });
  const noteId = seed.add('CARD', boardId, { content: { textContent: SECRET } });
  const threadId = seed.add('COMMENT_THREAD', boardId);
  seed.add('BOARD', boardId, { acl: { [innerEditor.userId]: 15 } });
  const link = seed.publish(boardId);
  const linkToken = await stores.permissionTokens.issue(link);
  const comment = { _id: `cm_${newId()}`, threadId, userId: owner.userId, createdAt: 1, text: toText(SECRET) };
  stores.comments.save({ comment, isDeleted: false });
  await service.request(`elements/${boardId}/editors/${formerEditor.userId}`, { token: owner.token, method: 'DELETE' });

  // No refusal may come from an unverified address, or from a mail that has just been sent.
  for (const { userId } of Object.values(people)) stores.users.update(userId, { isEmailVerified: true });
  stores.db.run('DELETE FROM account_codes');

  const signIn = ({ userId }: { userId: string }) => stores.sessions.start(userId, 'LOGIN', null, {});

  const params: Record<string, string> = { boardId, elementId: noteId, id: boardId, userId: owner.userId };
  const query = new URLSearchParams({
    ids: [boardId, noteId, threadId, comment._id].join(),
    ...{ boardId, elementId: noteId, userId: owner.userId, query: SECRET, reason: 'x', loadAncestors: 'true' },
  });
  /** Everything that any route asks for, with the owner's board as its subject. */
  const getBody = (path: string) => ({
    ...{ boardId, elementId: noteId, permissionId: link.id, userId: stranger.userId, email: owner.email },
    password: path === 'auth/login' ? owner.password : 'a guess',
    ...{ filename: 'a.txt', contentType: 'text/plain', fileSize: 5 },
    fileType: path.startsWith('export') ? MimeType.PLAIN_TEXT : 'FILE',
    ...{ format: 'linear', sessionId: 'a', reason: 'OTHER', source: 'USER', permissions: 15 },
    elements: [{ originalElementId: noteId, newElementId: newId(), newElementLocation: onCanvas(boardId, 1, 1) }],
    ...{ addUserIds: [stranger.userId], emails: ['friend@example.com'], targetParentId: stranger.homeId },
  });

  /** Answers the status, with a mark when the secret came with it. */
  async function callRoute({ method, path }: Route, prefix: string, attacker: Attacker) {
    const isGuest = attacker === 'nobody' || attacker === 'linkVisitor';
    const address = path.replace(/:(\w+)/g, (_match, name: string) => params[name] ?? link.id);
    const response = await fetch(`${origin}/${prefix}/${address}?${query}`, {
      method,
      redirect: 'manual',
      body: method === 'GET' ? undefined : JSON.stringify(getBody(path)),
      headers: {
        'Content-Type': 'application/json',
        ...(!isGuest && { Authorization: `Bearer ${await signIn(people[attacker])}` }),
        ...(attacker === 'linkVisitor' && { [CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS]: linkToken }),
      },
    });
    return `${response.status}${(await response.text()).includes(SECRET) ? '!' : ''}`;
  }

  /** Everything that any action asks for. What can be taken, the sender takes home. */
  const getAction = (type: string, homeId: string) => ({
    ...{ type, sync: true, id: type === 'ELEMENT_CREATE' ? newId() : noteId, ids: [noteId], elementType: 'CARD' },
    ...{ location: onCanvas(boardId, 1, 1), changes: {}, updates: [{ id: noteId, changes: { title: 'taken' } }] },
    ...{ moves: [{ id: noteId, location: onCanvas(homeId, 1, 1) }], scores: [{ id: noteId, score: 9 }] },
    elements: [{ originalElementId: noteId, newElementId: newId(), newElementLocation: onCanvas(homeId, 1, 1) }],
    ...{ originalElementId: noteId, clonedElementId: noteId, clonedElementOriginalType: 'CARD' },
    ...{ _id: type === 'COMMENTS_ADD' ? `cm_${newId()}` : comment._id, threadId, text: toText('taken') },
    ...{ boardId, newBoardId: boardId, userId: owner.userId, preferences: { subscribed: true } },
    ...{ notificationIds: ['a'], views: [], commentViews: [] },
    ...{ timestamp: 1, viewedTimestamp: 1, observedTimestamp: 1 },
  });

  async function sendAction(type: string, attacker: Exclude<Attacker, 'nobody'>) {
    const person = people[attacker];
    const { socket, send } = await connectSocket(origin, { ...person, token: await signIn(person) });
    const tokens = attacker === 'linkVisitor' ? [linkToken] : [];
    const { status } = await send({ ...getAction(type, person.homeId), tokens });
    socket.close();
    return String(status);
  }

  /** All that the attackers must leave as it is. */
  const readBelongings = () => [
    stores.db.all('SELECT * FROM elements WHERE id = ?1 OR board_id IN (?1, ?2)', owner.homeId, boardId),
    stores.db.all('SELECT * FROM users WHERE id = ?', owner.userId),
    stores.db.all('SELECT * FROM comments'),
    stores.db.all('SELECT * FROM permissions'),
    stores.sessions.get(stores.sessions.getAllOfUser(owner.userId)[0]?.sid ?? '')?.sid,
  ];

  return { callRoute, sendAction, readBelongings, origin, owner, stranger, close: service.close };
}
