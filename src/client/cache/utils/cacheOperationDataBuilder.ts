import type { Action } from '#common/actions/actionTypes.ts';
import type { ElementLike, ImQVElement, ImQVElementMap } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { smartQuorvineMemoize } from '#common/utils/memoize.ts';
import { countSharedEnds } from '#common/utils/sharedEnds.ts';
import {
  type AddElementsOperation,
  type CacheOperation,
  CacheOperationType,
  type ClearElementsOperation,
  type RemoveElementsOperation,
} from './cacheOperationTypes.ts';

export const buildAddElementsCacheOperation = <Element extends ElementLike>(
  elements: Element[],
  actionType: string,
): AddElementsOperation<Element> | null =>
  elements.length > 0
    ? { type: CacheOperationType.AddElements, actionType, elementIds: getElementIds(elements), elements }
    : null;

export const buildRemoveElementsCacheOperation = (
  elementIds: string[],
  actionType: string,
): RemoveElementsOperation | null =>
  elementIds.length > 0 ? { type: CacheOperationType.RemoveElements, actionType, elementIds } : null;

export const buildClearElementsCacheOperation = (): ClearElementsOperation => ({
  type: CacheOperationType.ClearElements,
});

/** The window's own summaries and the worker ask for the same one after every action. */
const diffElements = smartQuorvineMemoize((before: ImQVElementMap, after: ImQVElementMap) => {
  // Both maps list their records in nearly the same order, and walking them is far cheaper than looking each one up.
  const lists = [before, after].map((elements) => elements.valueSeq().toArray());
  const { head, tail } = countSharedEnds(lists[0], lists[1]);
  const [oldRecords, newRecords] = lists.map((records) => records.slice(head, records.length - tail));
  const gone = new Set(oldRecords);
  const changed = newRecords.filter((record) => !gone.delete(record));
  const removedIds = getElementIds(gone).filter((id) => !after.has(id));
  return { changed, removedIds };
});

/**
 * The operation that brings a mirror of the elements from before an action to after it, or null when no record
 * changed. It holds the store's own persistent records: make them plain before posting it to another thread.
 */
export function deriveCacheOperation(
  action: Action,
  after: ImQVElementMap,
  before: ImQVElementMap = after.clear(),
): CacheOperation<ImQVElement> | null {
  if (after === before) return null;
  if (after.isEmpty()) return before.isEmpty() ? null : buildClearElementsCacheOperation();

  const { changed, removedIds } = diffElements(before, after);
  const addition = buildAddElementsCacheOperation(changed, action.type);
  if (!addition) return buildRemoveElementsCacheOperation(removedIds, action.type);
  return removedIds.length > 0 ? { ...addition, removedIds } : addition;
}
