import { BOARD_ID_TRASH_APPEND, BoardSection, RootBoardType } from '../../boards/boardConstants.ts';
import type { ElementMove } from '../elementActionTypes.ts';
import type { ElementId, ElementLike, ElementLocation, MaybeElement } from '../elementModel.ts';
import { getLocation, getRootBoardType, getScore, getSection } from './elementPropertyUtils.ts';

type MaybeLocation = Partial<ElementLocation> | null | undefined;

const isLocationInSection = (location: MaybeLocation, section: BoardSection) => location?.section === section;
export const isLocationOnCanvas = (location: MaybeLocation) => isLocationInSection(location, BoardSection.CANVAS);
export const isLocationInList = (location: MaybeLocation) => isLocationInSection(location, BoardSection.INBOX);
export const isLocationInTrash = (location: MaybeLocation) => isLocationInSection(location, BoardSection.TRASH);

const isElementInSection = (element: MaybeElement, section: BoardSection) => getSection(element) === section;
export const isElementOnCanvas = (element: MaybeElement) => isElementInSection(element, BoardSection.CANVAS);
export const isElementInList = (element: MaybeElement) => isElementInSection(element, BoardSection.INBOX);
export const isElementAttached = (element: MaybeElement) => isElementInSection(element, BoardSection.ATTACHED);
/** Only the element's own place counts: the children of a trashed board are not in the trash section. */
export const isElementInTrashSection = (element: MaybeElement) => isElementInSection(element, BoardSection.TRASH);

export const isRootBoardElement = (element: MaybeElement) => Boolean(getRootBoardType(element));
/** Roots other than the home, such as the templates and the archive, only hold boards and cannot be opened as one. */
export const isRootOfList = (element: MaybeElement) =>
  isRootBoardElement(element) && getRootBoardType(element) !== RootBoardType.WORKSPACE;

export const getTrashId = (boardId: ElementId) => `${boardId}${BOARD_ID_TRASH_APPEND}`;
export const isTrashId = (id: string) => id.endsWith(BOARD_ID_TRASH_APPEND);
/** The board to which a trash belongs. Any other id is answered as it is. */
export const getBoardIdFromTrashId = (id: string): ElementId =>
  isTrashId(id) ? id.slice(0, -BOARD_ID_TRASH_APPEND.length) : id;

/** A request for a place in a list; without an index, for its end. `getListPlacement` turns it into a score. */
export const buildListLocation = ({ listId, index }: { listId: ElementId; index?: number }): ElementLocation => ({
  parentId: listId,
  section: BoardSection.INBOX,
  position: index === undefined ? {} : { index },
});

export const buildTrashLocation = ({
  currentBoardId,
  addedDate,
}: {
  currentBoardId: ElementId;
  addedDate: number;
}): ElementLocation => ({
  parentId: getTrashId(currentBoardId),
  section: BoardSection.TRASH,
  position: { addedDate },
});

/** A place in the trash with the one that the element leaves for it. Any other location is answered as it is. */
export function withFormerPlace(location: ElementLocation, left: ElementLocation | null | undefined): ElementLocation {
  if (!isLocationInTrash(location) || !left) return location;
  const formerPlace = isLocationInTrash(left) ? left.position?.formerPlace : left;
  return { ...location, position: { ...location.position, formerPlace } };
}

export const buildMove = (id: ElementId, location: ElementLocation, element: MaybeElement): ElementMove => ({
  id,
  location,
  from: getLocation(element),
});

/** Answers undefined when none of the elements has a score. */
export function getHighestScore(elements: Iterable<ElementLike>): number | undefined {
  let highest: number | undefined;
  for (const element of elements) {
    const score = getScore(element);
    if (score !== undefined && (highest === undefined || score > highest)) highest = score;
  }
  return highest;
}
