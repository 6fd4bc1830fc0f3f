import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getLineEnd, getLineStart } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';

/** Leaves room above each element for the lines that end at it. */
const Z_INDEX_SPACING = 10;

type SortIndexMap = Record<string, number>;

type StackingState = {
  /** The element being edited, or else the one hovered in attach mode. */
  raisedId?: string | null;
  selectedIds: { has(id: string): boolean };
  parentIdMap: Readonly<Record<string, string | null | undefined>>;
};

const getConnectedIds = (line: ElementLike) => [getLineStart(line)?.elementId, getLineEnd(line)?.elementId];

/** Each line goes just above the higher of the two elements that it joins. */
function stackLines(lines: Map<string, ElementLike>, indexes: SortIndexMap, { parentIdMap }: StackingState) {
  const getIndexOfEnd = (id: string) => indexes[id] ?? indexes[parentIdMap[id] ?? ''] ?? 0;
  const lastIndexAbove: SortIndexMap = {};

  for (const [id, line] of lines) {
    const [startId = '', endId = ''] = getConnectedIds(line).map((connectedId) => connectedId ?? '');
    const anchorId = getIndexOfEnd(startId) > getIndexOfEnd(endId) ? startId : endId;
    const index = (lastIndexAbove[anchorId] ?? getIndexOfEnd(anchorId)) + 1;
    lastIndexAbove[anchorId] = index;
    indexes[id] = index;
  }
}

/** The z-index of each of a canvas's elements, which are given back to front. */
export function getElementSortIndexMap(elements: readonly ElementLike[], state: StackingState): SortIndexMap {
  const lift = Z_INDEX_SPACING * elements.length;
  const indexes: SortIndexMap = {};
  const deferredLines = new Map<string, ElementLike>();

  for (const [position, element] of elements.entries()) {
    const id = getElementId(element) ?? '';
    const isSelectedLine = isLine(element) && state.selectedIds.has(id);
    indexes[id] = Z_INDEX_SPACING * (position + 1) + (isSelectedLine ? lift : 0);
    if (!isLine(element) || isSelectedLine) continue;
    if (getConnectedIds(element).some((endId) => endId && !(endId in indexes))) deferredLines.set(id, element);
  }
  stackLines(deferredLines, indexes, state);

  const raisedIndex = state.raisedId ? indexes[state.raisedId] : undefined;
  // The raised element gets twice the lift, since a selected line has one already.
  if (state.raisedId && raisedIndex) indexes[state.raisedId] = 2 * lift + Z_INDEX_SPACING;
  return indexes;
}
