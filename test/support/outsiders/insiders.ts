import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { ROLES, type Role, toRole } from './accessBook.ts';
import { makeWord, type Piece } from './pieces.ts';
import type { Link, Person, Scene } from './scene.ts';

const VALUES: Partial<Record<Role, number>> = { [ROLES.reader]: 1, [ROLES.commenter]: 9, [ROLES.editor]: 15 };
const TEXTS = ['CARD', 'DOCUMENT'];
const EMOJI = ['1F44D', '2764'];
const MOVABLE = [...TEXTS, 'COLUMN', 'BOARD', 'COMMENT_THREAD', 'TASK_LIST', 'CLONE'];

type Answer = { status: number; body: { permission?: Link & { value: number; passwordProtected?: boolean } } };

/** What the three do. Each deed says what it was; `fault` takes what nobody should have to put up with. */
export function createInsiders(scene: Scene, fault: (text: string) => void) {
  const { service, seed, roll, book, links, linksOfEve, eve, insiders, getPieces, pick, list, toHolder, settle } =
    scene;
  let count = 0;
  let isEveShutOut = false;

  const mayEdit = (person: Person, id: string) => book.getRole(toHolder(person), id) === ROLES.editor;
  const listOf = (person: Person, types: readonly string[]) =>
    list(({ id, type }) => types.includes(type) && book.isInUse(id) && mayEdit(person, id));
  const isRoot = ({ parentId }: Piece) => !parentId;
  const place = (container: Piece) =>
    container.type === 'BOARD' ? onCanvas(container.id, roll(100), roll(100)) : inList(container.id, roll(1000));
  const pickPlace = (person: Person) => {
    const containers = listOf(person, ['BOARD', 'COLUMN']);
    const shared = containers.filter((piece) => !isRoot(piece));
    return pick(shared.length > 0 && roll(4) > 0 ? shared : containers);
  };
  const write = async (person: Person, id: string, action: (word: string) => object) => {
    const word = makeWord(person.name, seed, ++count);
    const { status } = await person.send(action(word));
    if (status !== 200) fault(`${person.name} is answered ${status} on writing "${word}" in ${id}`);
    return `writes "${word}" in ${id}`;
  };
  const create = (person: Person, elementType: string, parent: Piece, content: (word: string) => object) => {
    const id = person.newId();
    return write(person, `new ${elementType} ${id} in ${parent.id}`, (word) => ({
      ...{ type: 'ELEMENT_CREATE', id, elementType, location: place(parent), content: content(word) },
    }));
  };
  const move = (person: Person, id: string, location: object) =>
    person.send({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location }] });

  const throwAway = (person: Person, id: string, boardId: string) =>
    move(person, id, { parentId: getTrashId(boardId), section: 'TRASH', position: { addedDate: Date.now() } });

  const ask = async (person: Person, route: string, method: string, body?: object) =>
    (await service.request(route, { token: person.token, method, body })) as unknown as Answer;

  function keepLink({ permission }: Answer['body'], former?: Link) {
    if (!permission) return;
    const { id, aclId, boardId, value, passwordProtected = false } = permission;
    if (former) book.endEntry(boardId, former.aclId);
    if (former) links.delete(former.id);
    links.set(id, { id, aclId, boardId, isLocked: passwordProtected });
    book.setRole(boardId, aclId, toRole(value));
  }
  const getLink = (boardId: string) => [...links.values()].find((link) => link.boardId === boardId);

  async function share(person: Person, boardId: string, target: Person, role: Role) {
    const body = { addNewUserEmails: [target.email], permissions: VALUES[role] };
    const held = book.getRole({ userId: target.userId, links: [] }, boardId);
    const { status } = await ask(person, `elements/${boardId}/share`, 'POST', body);
    if (status === 200 && book.getOwner(boardId) !== target.userId)
      book.setRole(boardId, target.userId, Math.max(role, held) as Role);
    return `shares ${boardId} with ${target.name} as ${role}: ${status}`;
  }

  async function unshare(person: Person, boardId: string, target: Person) {
    const { status } = await ask(person, `elements/${boardId}/editors/${target.userId}`, 'DELETE');
    if (status === 200) book.setRole(boardId, target.userId, ROLES.blocked);
    return `removes ${target.name} from ${boardId}: ${status}`;
  }

  async function publish(person: Person, boardId: string, role: Role) {
    const route = role === ROLES.editor ? 'public-edit' : 'publish';
    const body = { commentsEnabled: role === ROLES.commenter };
    const answer = await ask(person, `elements/${boardId}/${route}`, 'POST', body);
    keepLink(answer.body, getLink(boardId));
    return `publishes ${boardId} as ${role}: ${answer.status}`;
  }

  async function unpublish(person: Person, { id, boardId, aclId }: Link) {
    const { status } = await ask(person, `elements/${boardId}/publish`, 'DELETE');
    if (status === 200) {
      book.endEntry(boardId, aclId);
      links.delete(id);
    }
    return `closes the link to ${boardId}: ${status}`;
  }

  async function tellLink(boardId: string) {
    const link = isEveShutOut ? undefined : getLink(boardId);
    if (link) linksOfEve.add(link.id);
    return `tells Eve the link to ${boardId}`;
  }

  const pickManaged = (person: Person) =>
    pick(
      list(
        (piece) =>
          piece.type === 'BOARD' &&
          !isRoot(piece) &&
          book.isInUse(piece.id) &&
          book.isEditorByName(person.userId, piece.id),
      ),
    );
  const pickRole = () => pick([ROLES.reader, ROLES.commenter, ROLES.editor, ROLES.editor]) ?? ROLES.reader;
  const pickOther = (person: Person) =>
    pick([...(isEveShutOut ? [] : [eve, eve, eve, eve, eve]), ...insiders].filter((each) => each !== person)) ?? person;

  const deeds = {
    createNote: async (person: Person) => {
      const parent = pickPlace(person);
      return parent && create(person, pick(TEXTS) ?? 'CARD', parent, (word) => ({ textContent: toText(word) }));
    },
    createContainer: async (person: Person) => {
      const parent = pick(listOf(person, ['BOARD']));
      return parent && create(person, pick(['BOARD', 'COLUMN']) ?? 'BOARD', parent, (title) => ({ title }));
    },
    async write(person: Person) {
      const piece = pick(listOf(person, [...TEXTS, 'CLONE']));
      const shown = getPieces().get(piece?.originalId ?? piece?.id ?? '');
      if (!piece || !shown || shown.section === 'DELETED' || !book.mayChange(toHolder(person), shown.id))
        return undefined;
      const clone = piece.originalId && { isCloneUpdate: true, cloneId: piece.id };
      return write(person, piece.id, (word) => {
        const changes = { textContent: toText([...shown.words, word].join(' ')) };
        return { type: 'ELEMENT_UPDATE', updates: [{ id: shown.id, changes, ...clone }] };
      });
    },
    async react(person: Person) {
      const piece = pick(listOf(person, TEXTS));
      if (!piece) return undefined;
      const reaction = { updateType: 'REACTION', reactionLatest: { emojiCode: pick(EMOJI) }, changes: {} };
      const { status } = await person.send({ type: 'ELEMENT_UPDATE', updates: [{ id: piece.id, ...reaction }] });
      return `reacts to ${piece.id}: ${status}`;
    },
    async comment(person: Person) {
      const thread = pick(listOf(person, ['COMMENT_THREAD']));
      const parent = pick(listOf(person, ['BOARD']));
      if (!parent) return undefined;
      const threadId = thread && roll(3) > 0 ? thread.id : person.newId();
      if (threadId !== thread?.id)
        await person.send({
          type: 'ELEMENT_CREATE',
          id: threadId,
          elementType: 'COMMENT_THREAD',
          location: place(parent),
        });
      const _id = `cm_${person.newId()}`;
      return write(person, threadId, (word) => ({ type: 'COMMENTS_ADD', _id, threadId, text: toText(word) }));
    },
    async move(person: Person) {
      const [piece, parent] = [pick(listOf(person, MOVABLE).filter((each) => !isRoot(each))), pickPlace(person)];
      if (!piece || !parent) return undefined;
      const { status } = await move(person, piece.id, place(parent));
      return `moves ${piece.id} to ${parent.id}: ${status}`;
    },
    async trash(person: Person) {
      const piece = pick(listOf(person, MOVABLE).filter((each) => !isRoot(each)));
      const boardId = piece && book.getBoardId(piece.parentId);
      if (!boardId) return undefined;
      const { status } = await throwAway(person, piece.id, boardId);
      return `throws ${piece.id} away: ${status}`;
    },
    async restore(person: Person) {
      const piece = pick(list(({ id, section }) => section === 'TRASH' && mayEdit(person, id)));
      const parent = pickPlace(person);
      if (!piece || !parent) return undefined;
      const { status } = await move(person, piece.id, place(parent));
      return `takes ${piece.id} out of the trash to ${parent.id}: ${status}`;
    },
    async erase(person: Person) {
      const piece = pick(listOf(person, [...TEXTS, 'COLUMN']));
      if (!piece) return undefined;
      const stored = service.stores.elements.get(piece.id);
      const { status } = await person.send({ type: 'ELEMENT_DELETE', id: piece.id, knownWork: getWork(stored) });
      return `deletes ${piece.id}: ${status}`;
    },
    async emptyTrash(person: Person) {
      return `empties the trash: ${(await ask(person, 'users/me/trash', 'DELETE')).status}`;
    },
    async undoErasure(person: Person) {
      const piece = pick(list(({ section, type }) => section === 'DELETED' && type !== 'COMMENT'));
      const { location, content, elementType } = service.stores.elements.get(piece?.id ?? '') ?? {};
      if (!piece || !location) return undefined;
      const action = { type: 'ELEMENT_CREATE', id: piece.id, elementType, content, isReturn: true };
      const { status } = await person.send({ ...action, location: { ...location, section: 'CANVAS' }, isReplay: true });
      return `brings ${piece.id} back: ${status}`;
    },
    async copy(person: Person) {
      const [piece, parent] = [pick(listOf(person, MOVABLE).filter((each) => !isRoot(each))), pickPlace(person)];
      if (!piece || !parent) return undefined;
      const copy = { originalElementId: piece.id, newElementId: person.newId(), newElementLocation: place(parent) };
      const { status } = await person.send({ type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [copy] });
      return `copies ${piece.id} to ${parent.id}: ${status}`;
    },
    async syncedCopy(person: Person) {
      const [piece, parent] = [pick(listOf(person, TEXTS)), pickPlace(person)];
      if (!piece || !parent) return undefined;
      const id = person.newId();
      const clone = { type: 'ELEMENT_CREATE', id, elementType: 'CLONE', content: { linkTo: piece.id } };
      const { status } = await person.send({ ...clone, location: place(parent) });
      return `makes a synced copy ${id} of ${piece.id} in ${parent.id}: ${status}`;
    },
    async share(person: Person) {
      const board = pickManaged(person);
      return board && share(person, board.id, pickOther(person), pickRole());
    },
    async unshare(person: Person) {
      const board = pickManaged(person);
      return board && unshare(person, board.id, pickOther(person));
    },
    async publish(person: Person) {
      const board = pickManaged(person);
      if (!board) return undefined;
      const said = await publish(person, board.id, pickRole());
      return roll(2) === 0 ? `${said}, and ${await tellLink(board.id)}` : said;
    },
    async unpublish(person: Person) {
      const link = pick([...links.values()].filter(({ boardId }) => book.isEditorByName(person.userId, boardId)));
      return link && unpublish(person, link);
    },
    async resetLink(person: Person) {
      const link = pick([...links.values()].filter(({ boardId }) => book.isEditorByName(person.userId, boardId)));
      if (!link) return undefined;
      const answer = await ask(person, `elements/${link.boardId}/publish/reset`, 'POST', { permissionId: link.id });
      keepLink(answer.body, link);
      return `makes a new link to ${link.boardId}: ${answer.status}`;
    },
    async setPassword(person: Person) {
      const link = pick([...links.values()].filter(({ boardId }) => book.isEditorByName(person.userId, boardId)));
      if (!link) return undefined;
      const body = { permissionId: link.id, password: 'long enough' };
      const { status } = await ask(person, `elements/${link.boardId}/publish/password`, 'PUT', body);
      if (status === 200) link.isLocked = true;
      return `gives the link to ${link.boardId} a password: ${status}`;
    },
    async handOver(person: Person) {
      const board = pick(
        list(
          ({ id, type, parentId }) =>
            type === 'BOARD' && !!parentId && book.isInUse(id) && book.getOwner(id) === person.userId,
        ),
      );
      const heir = pick(insiders.filter((each) => each !== person));
      if (!board || !heir) return undefined;
      const { status } = await ask(person, `elements/${board.id}/owner`, 'PUT', { userId: heir.userId });
      if (status === 200) book.handOver(board.id, heir.userId);
      return `hands ${board.id} over to ${heir.name}: ${status}`;
    },
  };

  const often: Partial<Record<keyof typeof deeds, number>> = {
    createNote: 5,
    write: 6,
    comment: 3,
    syncedCopy: 3,
    move: 3,
    trash: 2,
    share: 2,
    react: 2,
  };
  const choices = (Object.keys(deeds) as (keyof typeof deeds)[]).flatMap(
    (name) => Array(often[name] ?? 1).fill(name) as (keyof typeof deeds)[],
  );

  const createFirst = async (person: Person, elementType: string, parentId: string) => {
    const id = person.newId();
    await write(person, id, (word) => {
      const content = elementType === 'BOARD' ? { title: word } : { textContent: toText(word) };
      return { type: 'ELEMENT_CREATE', id, elementType, location: onCanvas(parentId), content };
    });
    await settle(person);
    return id;
  };

  return {
    /**
     * A board on which the three work, with another inside, and one of Eve's own, on which she works with Bob. Before anybody
     * comes, Ann has thrown away a note there, and a synced copy of one that lies at her home.
     */
    async begin() {
      const [ann, bob, cy] = insiders;
      const boardId = await createFirst(ann, 'BOARD', ann.homeId);
      const innerId = await createFirst(ann, 'BOARD', boardId);
      const denId = await createFirst(eve, 'BOARD', eve.homeId);
      await throwAway(ann, await createFirst(ann, 'CARD', innerId), innerId);
      const copyId = ann.newId();
      const content = { linkTo: await createFirst(ann, 'CARD', ann.homeId) };
      await ann.send({
        type: 'ELEMENT_CREATE',
        id: copyId,
        elementType: 'CLONE',
        location: onCanvas(boardId),
        content,
      });
      await throwAway(ann, copyId, boardId);
      await settle(ann);
      await share(ann, boardId, bob, ROLES.editor);
      await share(ann, boardId, cy, ROLES.editor);
      await share(eve, denId, bob, ROLES.editor);
      const role = pickRole();
      const sharedId = pick([boardId, boardId, innerId]) ?? boardId;
      const way = roll(6);
      if (way < 2) return share(ann, sharedId, eve, role);
      if (way === 2) return 'Eve is left out';
      return `${await publish(ann, sharedId, roll(3) > 0 ? ROLES.editor : role)}, and ${await tellLink(sharedId)}`;
    },

    /** Ends all that Eve holds, by a lock on her account or on each board. */
    async shutOut() {
      if (roll(4) === 0) {
        await scene.lock();
        return "Eve's account is locked";
      }
      const said: string[] = [];
      for (const link of [...links.values()]) {
        const owner = insiders.find(({ userId }) => userId === book.getOwner(link.boardId));
        if (owner) said.push(await unpublish(owner, link));
      }
      for (const boardId of book.listNaming(eve.userId)) {
        const owner = insiders.find(({ userId }) => userId === book.getOwner(boardId));
        if (owner) said.push(await unshare(owner, boardId, eve));
      }
      isEveShutOut = true;
      return said.join('\n');
    },

    async act(person: Person) {
      return (await deeds[pick(choices) ?? 'createNote'](person)) ?? 'finds nothing to do';
    },
  };
}
