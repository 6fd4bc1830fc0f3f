import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import type { Guesses } from './guesses.ts';
import type { Scene } from './scene.ts';

/**
 * Makes the actions by which any window does such things, with what Eve may change. Few of those that obey no rule get as far,
 * and only one thing after the other leads to some of what she is after.
 */
export function createPlainDeeds(
  { service, roll, pick, list, book, eve }: Scene,
  { pickHeldId, pickBoardId }: Guesses,
) {
  const getStored = (id: string) => service.stores.elements.get(id);
  const move = (id: string, location: object) => ({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location }] });
  const putOn = (boardId: string, id: string) => move(id, onCanvas(boardId, roll(99), roll(99)));

  const deeds = [
    (id = pickHeldId()) => ({ type: 'ELEMENT_DELETE', id, knownWork: getWork(getStored(id)) }),
    (id = pickHeldId()) => {
      const parentId = getTrashId(book.getBoardId(getStored(id)?.location?.parentId) ?? eve.homeId);
      return move(id, { parentId, section: 'TRASH', position: { addedDate: Date.now() } });
    },
    () => putOn(eve.homeId, pickHeldId()),
    () =>
      putOn(
        pickBoardId(),
        pickHeldId(({ type }) => type === 'BOARD'),
      ),
    () => ({ type: 'ELEMENT_SET_TYPE', id: pickHeldId(({ type }) => type === 'BOARD'), elementType: 'COLUMN' }),
    () => {
      const copy = pick(list(({ originalId }) => !!originalId));
      const changes = { textContent: toText('taken') };
      return {
        type: 'ELEMENT_UPDATE',
        updates: [{ id: copy?.originalId, changes, isCloneUpdate: true, cloneId: copy?.id }],
      };
    },
  ];
  return () => ({ ...pick(deeds)?.(), sync: true });
}
