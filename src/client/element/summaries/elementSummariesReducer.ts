import type { ElementLike } from '#common/elements/elementModel.ts';
import {
  convertQVElementToQVElementSummary,
  type QVElementSummary,
} from '#common/elements/utils/elementSummaryUtils.ts';
import { isEqualJson } from '#common/utils/equality.ts';
import { type CacheOperation, CacheOperationType } from '../../cache/utils/cacheOperationTypes.ts';

/** The structure of every element, by id, in the order in which the elements first arrived. */
export type ElementSummaries = ReadonlyMap<string, QVElementSummary>;

export const initialElementSummariesState: ElementSummaries = new Map();

function addElementSummaries(summaries: ElementSummaries, elements: ElementLike[]): ElementSummaries {
  // Most edits leave the structure alone, and then there is nothing to copy.
  const changed = elements
    .map((element) => convertQVElementToQVElementSummary(element))
    .filter((summary) => !isEqualJson(summaries.get(summary._id), summary));
  if (changed.length === 0) return summaries;

  const next = new Map(summaries);
  for (const summary of changed) next.set(summary._id, summary);
  return next;
}

function deleteElementSummaries(summaries: ElementSummaries, ids: string[] = []): ElementSummaries {
  if (!ids.some((id) => summaries.has(id))) return summaries;

  const next = new Map(summaries);
  for (const id of ids) next.delete(id);
  return next;
}

export function elementSummariesReducer(
  summaries = initialElementSummariesState,
  operation: CacheOperation,
): ElementSummaries {
  switch (operation.type) {
    case CacheOperationType.AddElements:
      return addElementSummaries(deleteElementSummaries(summaries, operation.removedIds), operation.elements);
    case CacheOperationType.RemoveElements:
      return deleteElementSummaries(summaries, operation.elementIds);
    case CacheOperationType.ClearElements:
      return initialElementSummariesState;
    default:
      return summaries;
  }
}
