import type { CommentMap } from '#common/comments/commentModelUtil.ts';
import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { ElementActivityMap } from '../../element/activity/elementActivityTypes.ts';
import { getChangeCount } from '../../element/activity/elementActivityUtils.ts';

export const PoiType = { search: 'SEARCH', activity: 'ACTIVITY' } as const;
export type PoiType = (typeof PoiType)[keyof typeof PoiType];

/**
 * Something on a board that is worth a look. Points are worked out from the store and not registered by views, because
 * the far elements, which are the ones that need a pointer, are not mounted.
 */
export type PointOfInterest = {
  id: string;
  poiType: PoiType;
  data: { count: number };
  elementId: string;
  /** The board's own child in which it is drawn: the element itself, or its column, say. */
  holderId: string;
};

type ShownBoard = { elements: ImQVElementMap; boardId: string };
type Mark = { elementId: string; poiType: PoiType; count?: number; id?: string };

/** Gives no point for an element that the board does not show, such as one inside a board on it. */
export function toPoints(
  { elements, boardId }: ShownBoard,
  { elementId, poiType, count = 1, id = elementId }: Mark,
): PointOfInterest[] {
  const holder = getBranchElements(elements, elementId).find((element) =>
    isBoard(elements.get(getParentId(element) ?? '')),
  );
  const holderId = getParentId(holder) === boardId && getElementId(holder);
  return holderId ? [{ id, poiType, data: { count }, elementId, holderId }] : [];
}

type Activity = {
  ofElements: ElementActivityMap;
  /** The sums that the boards' badges show. */
  ofBoards: ElementActivityMap;
  aliasIds: Partial<Record<string, readonly string[]>>;
  comments: CommentMap;
};

/** A point for each activity mark on the board. */
export function getActivityPoints(board: ShownBoard, { ofElements, ofBoards, aliasIds, comments }: Activity) {
  const poiType = PoiType.activity;
  const dots = Object.keys(ofElements)
    .filter((id) => !isBoard(board.elements.get(id)))
    .flatMap((id) => toPoints(board, { elementId: comments[id]?.threadId ?? id, poiType, id }));
  const badges = Object.entries(ofBoards).flatMap(([id, entry]) =>
    [id, ...(aliasIds[id] ?? [])].flatMap((tileId) =>
      toPoints(board, { elementId: tileId, poiType, count: getChangeCount(entry) }),
    ),
  );
  return [...dots, ...badges];
}
