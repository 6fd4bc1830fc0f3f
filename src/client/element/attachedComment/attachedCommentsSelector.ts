import { BoardSection } from '#common/boards/boardConstants.ts';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { createDeepSelector } from '#common/utils/selectorFactories.ts';
import { getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

const getThreadIdsByHost = createDeepSelector(getElementSummariesSelector, (summaries) => {
  const threadIds: Record<string, string[] | undefined> = {};
  for (const { _id, elementType, location } of summaries.values()) {
    if (location?.section !== BoardSection.ATTACHED || !location.parentId || !isCommentThread(elementType)) continue;
    threadIds[location.parentId] = [...(threadIds[location.parentId] ?? []), _id];
  }
  return threadIds;
});

export const getAttachedThreadIds = (state: RootState, { elementId }: { elementId: string }) =>
  getThreadIdsByHost(state)[elementId];
