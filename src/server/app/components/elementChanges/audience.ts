import { uniq } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { Fields } from '../../http/input.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import type { Relay } from '../socket/actionHandler.ts';
import type { Receiver } from '../socket/receiver.ts';

/** The boards on whose channels an element shows: the one that it stands on, and a board's own. */
export function getHomeBoardIds(elements: ElementStore, id: ElementId): ElementId[] {
  const row = elements.getRow(id);
  return [row?.boardId, isBoard(row?.elementType) && id].filter((boardId) => typeof boardId === 'string');
}

export const getCloneBoardIds = (elements: ElementStore, id: ElementId): ElementId[] =>
  uniq(elements.getCloneBoards(id).flatMap(({ boardId }) => boardId ?? []));

/** Who may hear of an element's content as it lies now. Gives the board by which a receiver does, if any. */
export function createAudience(elements: ElementStore, id: ElementId) {
  const homeBoardIds = getHomeBoardIds(elements, id);
  const clonePlaces = elements.getCloneBoards(id);
  const cloneBoardIds = clonePlaces.flatMap(({ boardId, state }) => (boardId && state === 'PRESENT' ? boardId : []));
  // Whoever may not look into a trash does not hear by what lies there either.
  const hasTrashedClones = clonePlaces.some(({ state }) => state === 'TRASHED');
  const trashedClones = hasTrashedClones ? elements.getTrashedClones(id) : [];
  // A board, and what lies in the trash, can be closed to somebody who reads the board around it.
  const hasOwnRights = homeBoardIds.includes(id) || elements.getRow(id)?.state === 'TRASHED';

  return (receiver: Receiver) => {
    const homeBoardId = homeBoardIds.find(receiver.hears);
    if (homeBoardId && (!hasOwnRights || receiver.canRead(id))) return homeBoardId;
    return (
      cloneBoardIds.find(receiver.hears) ??
      trashedClones.find((clone) => receiver.hears(clone.boardId) && receiver.canRead(clone.id))?.boardId
    );
  };
}

export function relayToAudience(
  elements: ElementStore,
  id: ElementId,
  getFields: (receiver: Receiver) => Fields,
): Relay {
  const findBoardId = createAudience(elements, id);
  return (receiver) => {
    const boardId = findBoardId(receiver);
    return boardId ? { ...getFields(receiver), activity: { boardId } } : undefined;
  };
}

/** Who knows an element only through a clone is not told where it lies. */
export const getVisibleLocation = (receiver: Receiver, { _id, location }: StoredElement) =>
  receiver.canRead(_id) ? location : undefined;

/** One entry of an action's list as a receiver may see it. */
export type EntryRelay = (receiver: Receiver) => { entry: Fields; activity: Fields } | undefined;

/** Each receiver gets the entries that it may see, and nothing when there are none. */
export const relayEntries =
  (key: string, relays: readonly (EntryRelay | undefined)[], fields?: Fields): Relay =>
  (receiver) => {
    const seen = relays.flatMap((relay) => relay?.(receiver) ?? []);
    return seen[0] && { ...fields, [key]: seen.map(({ entry }) => entry), activity: seen[0].activity };
  };
