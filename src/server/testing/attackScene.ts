import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { NOTIFICATIONS_ADD_OR_UPDATE } from '#common/notifications/notificationConstants.ts';
import { USER_DISCONNECT, USER_ROLES } from '#common/users/userConstants.ts';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import { getLiveActivityChannel, getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { StoredElement } from '../app/components/elementStore/elementRows.ts';
import type { Route } from '../app/http/route.ts';
import type { TestAccount } from './apiClient.ts';
import { makeNewId, startTestService } from './testService.ts';
import { connectSocket } from './testSocket.ts';

const SECRET = 'classified';
const READER_NAME = 'Rowena';

/**
 * Who tries, in the order of the answers. The visitors come by a link, the second of them with an account. The former
 * editor has a synced copy left. The inner editor may edit a board that lies on the attacked one. The late editor may edit
 * a board from which everything was deleted before, and is after that. The last two may comment and edit by a link alone.
 */
export const ATTACKERS = [
  ...([
    'nobody',
    'stranger',
    'reader',
    'linkVisitor',
    'linkUser',
    'formerEditor',
    'innerEditor',
    'lateEditor',
  ] as const),
  ...(['linkCommenter', 'linkEditor'] as const),
] as const;
/**
 * The commenter is refused wherever a reader is. The passer-by has no account and knows no link. The locked editor has been
 * locked out while signed in.
 */
type Attacker = (typeof ATTACKERS)[number] | 'commenter' | 'passerBy' | 'lockedEditor';

const isByLink = (attacker: Attacker) => attacker.startsWith('link');
/** Whoever may change what lies on a board gets one of their own. */
const LINK_VALUES: Partial<Record<Attacker, number>> = { linkCommenter: 9, linkEditor: 15 };

/** A board with a secret on it, and people who hold less and less of it. Every one of them knows all ids. */
export async function createAttackScene() {
  const service = await startTestService();
  const { seed, stores, origin } = service;
  const [owner, host, reader] = await Promise.all([
    service.signUp(),
    service.signUp(),
    service.signUp({ givenName: READER_NAME }),
  ]);
  const [
    stranger,
    linkUser,
    formerEditor,
    innerEditor,
    lateEditor,
    commenter,
    linkCommenter,
    linkEditor,
    lockedEditor,
  ] = await Promise.all(Array.from({ length: 9 }, () => service.signUp()));
  const people = {
    stranger,
    reader,
    linkVisitor: linkUser,
    linkUser,
    formerEditor,
    innerEditor,
    lateEditor,
    commenter,
    linkCommenter,
    linkEditor,
    lockedEditor,
  };

  function addSecrets(parentId: string, fields: Partial<StoredElement>) {
    const boardId = seed.add('BOARD', parentId, { content: { title: SECRET }, ...fields });
    const noteId = seed.add('CARD', boardId, { content: { textContent: SECRET } });
    const threadId = seed.add('COMMENT_THREAD', boardId);
    const comment = { _id: `cm_${makeNewId()}`, threadId, userId: owner.userId, createdAt: 1, text: toText(SECRET) };
    stores.comments.save({ comment, isDeleted: false });
    return { boardId, noteId, threadId, comment };
  }
  type Subject = ReturnType<typeof addSecrets>;
  const acl = {
    ...{ [owner.userId]: 31, [reader.userId]: 1, [commenter.userId]: 9 },
    ...{ [formerEditor.userId]: 15, [lockedEditor.userId]: 15 },
  };
  const kept = addSecrets(owner.homeId, { acl });
  seed.add('BOARD', kept.boardId, { acl: { [innerEditor.userId]: 15 } });
  const link = seed.publish(kept.boardId);
  const linkToken = await stores.permissionTokens.issue(link);
  // The former editor goes on seeing only what the copy had shown until then.
  seed.change(kept.noteId, { content: { textContent: 'A draft' } });
  const meta = { creator: formerEditor.userId };
  const copyId = seed.add('CLONE', formerEditor.homeId, { content: { linkTo: kept.noteId }, meta });
  await service.request(`elements/${kept.boardId}/editors/${formerEditor.userId}`, {
    token: owner.token,
    method: 'DELETE',
  });
  seed.change(kept.noteId, { content: { textContent: SECRET } });

  const emptiedId = seed.add('BOARD', owner.homeId, { acl: { [owner.userId]: 31 } });
  const position = { addedDate: 1, addedBy: owner.userId };
  const deleted = addSecrets(emptiedId, { location: { parentId: getTrashId(emptiedId), section: 'TRASH', position } });
  await service.request('users/me/trash', { token: owner.token, method: 'DELETE' });
  seed.grant(emptiedId, lateEditor.userId, 15);

  // No refusal may come from an unverified address, or from a mail that has just been sent.
  for (const { userId } of Object.values(people)) stores.users.update(userId, { isEmailVerified: true });
  stores.db.run('DELETE FROM account_codes');

  const signIn = (person: { userId: string; token: string }) =>
    person === lockedEditor ? person.token : stores.sessions.start(person.userId, 'LOGIN', null, {});

  const staff = await service.signUp();
  stores.users.update(staff.userId, { role: USER_ROLES.STAFF });
  await service.request(`admin/users/${lockedEditor.userId}/lock`, { token: staff.token, method: 'PUT', body: {} });

  async function getSubject(attacker: Attacker) {
    const value = LINK_VALUES[attacker];
    if (!value) return { ...(attacker === 'lateEditor' ? deleted : kept), link, linkToken };
    const subject = addSecrets(host.homeId, { acl: { [host.userId]: 31, [reader.userId]: 1 } });
    const ownLink = seed.publish(subject.boardId, { value });
    return { ...subject, link: ownLink, linkToken: await stores.permissionTokens.issue(ownLink) };
  }

  function getQuery({ boardId, noteId, threadId, comment }: Subject, permissionId: string) {
    return new URLSearchParams({
      ids: [boardId, noteId, threadId, comment._id, owner.userId].join(),
      ...{ boardId, elementId: noteId, id: noteId, userId: owner.userId, permissionId },
      ...{ query: SECRET, reason: 'x', loadAncestors: 'true' },
    });
  }

  /** Everything that any route asks for. */
  const getBody = (path: string, { boardId, noteId }: Subject, permissionId: string) => ({
    ...{ boardId, elementId: noteId, elementIds: [noteId], id: noteId, permissionId, deviceId: 'laptop' },
    ...{ userId: stranger.userId, email: owner.email },
    password: path === 'auth/login' ? owner.password : 'a guess',
    ...{ filename: 'a.txt', contentType: 'text/plain', fileSize: 5 },
    fileType: path.startsWith('export') ? MimeType.PLAIN_TEXT : 'FILE',
    ...{ format: 'linear', sessionId: 'a', reason: 'OTHER', source: 'USER', permissions: 15 },
    elements: [{ originalElementId: noteId, newElementId: makeNewId(), newElementLocation: onCanvas(boardId, 1, 1) }],
    ...{ addUserIds: [stranger.userId], emails: ['friend@example.com'], targetParentId: stranger.homeId },
  });

  /** The status, with a mark when a secret came with it, or word of the reader to who has only a link. */
  function describe(attacker: Attacker, status: number | undefined, answer: string) {
    const namesReader =
      isByLink(attacker) && [reader.userId, reader.email, READER_NAME].some((name) => answer.includes(name));
    // People's addresses are a secret to a passer-by.
    const isTold = answer.includes(SECRET) || (attacker === 'passerBy' && answer.includes(owner.email));
    return `${status}${isTold ? '!' : ''}${namesReader ? '?' : ''}`;
  }

  async function callRoute({ method, path }: Route, prefix: string, attacker: Attacker) {
    const isGuest = attacker === 'nobody' || attacker === 'linkVisitor' || attacker === 'passerBy';
    const subject = await getSubject(attacker);
    const { boardId, noteId } = subject;
    const permissionId = attacker === 'passerBy' ? 'unknown' : subject.link.id;
    const params: Record<string, string> = { boardId, elementId: noteId, id: boardId, userId: owner.userId };
    const address = path.replace(/:(\w+)/g, (_match, name: string) => params[name] ?? permissionId);
    const response = await fetch(`${origin}/${prefix}/${address}?${getQuery(subject, permissionId)}`, {
      method,
      redirect: 'manual',
      body: method === 'GET' ? undefined : JSON.stringify(getBody(path, subject, permissionId)),
      headers: {
        'Content-Type': 'application/json',
        ...(!isGuest && { Authorization: `Bearer ${await signIn(people[attacker])}` }),
        ...(isByLink(attacker) && { [CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS]: subject.linkToken }),
      },
    });
    return describe(attacker, response.status, await response.text());
  }

  const getCopy = (person: TestAccount) => person === formerEditor && { isCloneUpdate: true, cloneId: copyId };

  /** Everything that any action asks for. What can be taken, the sender takes home. */
  const getAction = (type: string, person: TestAccount, { boardId, noteId, threadId, comment }: Subject) => ({
    ...{ type, sync: true, id: type === 'ELEMENT_CREATE' ? makeNewId() : noteId, ids: [noteId], elementType: 'CARD' },
    ...{
      location: onCanvas(boardId, 1, 1),
      changes: {},
      updates: [{ id: noteId, changes: { title: 'taken' }, ...getCopy(person) }],
    },
    ...{ moves: [{ id: noteId, location: onCanvas(person.homeId, 1, 1) }], scores: [{ id: noteId, score: 9 }] },
    elements: [
      { originalElementId: noteId, newElementId: makeNewId(), newElementLocation: onCanvas(person.homeId, 1, 1) },
    ],
    ...{ originalElementId: noteId, clonedElementId: noteId, clonedElementOriginalType: 'CARD' },
    ...{ _id: type === 'COMMENTS_ADD' ? `cm_${makeNewId()}` : comment._id, threadId, text: toText('taken') },
    ...{ boardId, newBoardId: boardId, userId: owner.userId, preferences: { subscribed: true } },
    ...{ notificationIds: ['a'], views: [], commentViews: [] },
    ...{ timestamp: 1, viewedTimestamp: 1, observedTimestamp: 1 },
  });

  async function sendAction(type: string, attacker: keyof typeof people) {
    const person = people[attacker];
    const subject = await getSubject(attacker);
    const { userId } = person;
    const channels = [userId, getPersonalUserChannel(userId), subject.boardId, getLiveActivityChannel(subject.boardId)];
    const connect = async () => connectSocket(origin, { userId, token: await signIn(person) }, channels);
    // An action is told to its sender's other windows.
    const [sender, listener] = await Promise.all([connect(), connect()]);
    const tokens = isByLink(attacker) ? [subject.linkToken] : [];
    const { status } = await sender.send({ ...getAction(type, person, subject), tokens });
    const heard = [...(await sender.take()), ...(await listener.take())];
    for (const { socket } of [sender, listener]) socket.close();
    // Who looks at a board sees who else does, and is told later what was changed there, so an earlier attack may be heard of.
    const told = heard.filter(({ type }) => type !== USER_DISCONNECT && type !== NOTIFICATIONS_ADD_OR_UPDATE);
    return describe(attacker, status, JSON.stringify(told));
  }

  /** All that the attackers must leave as it is. */
  const readBelongings = () => [
    stores.db.all(
      'SELECT * FROM elements WHERE id = ?1 OR board_id IN (?1, ?2, ?3, ?4)',
      ...[owner.homeId, kept.boardId, emptiedId, deleted.boardId],
    ),
    stores.db.all('SELECT * FROM users WHERE id = ?', owner.userId),
    stores.db.all('SELECT * FROM comments WHERE thread_id IN (?, ?)', kept.threadId, deleted.threadId),
    stores.db.all('SELECT * FROM permissions WHERE board_id = ?', kept.boardId),
    stores.sessions.get(stores.sessions.getAllOfUser(owner.userId)[0]?.sid ?? '')?.sid,
  ];

  return { callRoute, sendAction, readBelongings, origin, owner, stranger, lockedEditor, close: service.close };
}
