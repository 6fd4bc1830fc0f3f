import { getTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { getClientId, getClientTick } from '#common/uid/idValidator.ts';
import { getTimestamp } from '#common/uid/timestamp.ts';
import { ROLES } from './accessBook.ts';
import type { Piece } from './pieces.ts';
import type { Scene } from './scene.ts';

const SECTIONS = ['CANVAS', 'CANVAS', 'INBOX', 'INBOX', 'ATTACHED'];

/** What the window that has made an element may call the next. */
const getNextId = (id: string) => createElementId(getClientId(id), getClientTick(id) + 1, getTimestamp(id));

/** The ids and places that Eve tries. Those of all elements can be worked out from the few that she has seen. */
export function createGuesses({ roll, pick, list, book, people, eve, evesAccount }: Scene) {
  const maybe = <Value>(value: Value) => (roll(2) === 0 ? value : undefined);
  const listElements = (isWanted: (piece: Piece) => boolean) =>
    list((piece) => !!piece.parentId && piece.type !== 'COMMENT' && isWanted(piece));
  const mayChange = ({ id }: Piece) => book.getRole(evesAccount, id) === ROLES.editor;
  const isContainer = ({ type }: Piece) => type === 'BOARD' || type === 'COLUMN';

  const guessNextId = () => getNextId(pick(listElements(() => true).slice(-5))?.id ?? eve.homeId);

  function pickId(): string {
    const choice = roll(20);
    if (choice === 0) return guessNextId();
    if (choice === 1) return pick(people)?.homeId ?? '';
    // What she can get hold of leads her on to the rest.
    const elements = listElements(choice < 10 ? mayChange : () => true);
    // What has been changed last stands at the end.
    return pick(choice % 2 === 0 ? elements.slice(-10) : elements)?.id ?? eve.newId();
  }

  /** She often goes on with what she has just got hold of. */
  let lastId: string | undefined;
  function pickHeldId(isWanted: (piece: Piece) => boolean = () => true) {
    const held = listElements((piece) => mayChange(piece) && isWanted(piece));
    lastId = (maybe(held.find(({ id }) => id === lastId)) ?? pick(held))?.id;
    return lastId ?? eve.homeId;
  }

  function pickBoardId() {
    const boards = listElements(({ type }) => type === 'BOARD');
    return (maybe(boards.find(({ id }) => id === lastId)) ?? pick(boards))?.id ?? eve.homeId;
  }

  function pickContainerId() {
    const ownId = pick(listElements((piece) => isContainer(piece) && mayChange(piece)))?.id;
    return pick([eve.homeId, ownId ?? eve.homeId, pickBoardId(), pickId()]) ?? '';
  }

  return {
    maybe,
    pickId,
    pickHeldId,
    getLastId: () => lastId,
    pickBoardId,
    pickThreadId: () => pick(list(({ type }) => type === 'COMMENT_THREAD'))?.id ?? eve.newId(),
    pickCommentId: () => pick(list(({ type }) => type === 'COMMENT'))?.id ?? `cm_${eve.newId()}`,
    pickNewId: () => pick([eve.newId(), eve.newId(), guessNextId(), pickId()]) ?? '',

    pickPlace(parentId = pickContainerId()) {
      const isTrash = roll(4) === 0;
      return isTrash
        ? { parentId: getTrashId(parentId), section: 'TRASH', position: { addedDate: 1 } }
        : { parentId, section: pick(SECTIONS), position: { x: roll(99), y: roll(99), score: roll(99) } };
    },
  };
}

export type Guesses = ReturnType<typeof createGuesses>;
