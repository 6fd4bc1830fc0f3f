import { compact } from 'es-toolkit';
import { contentSearch } from '#client/components/search/contentSearch/contentSearch.ts';
import { findAttachment, getAttachments } from '#client/element/attachments/attachmentsSelector.ts';
import { getCommentsByThread } from '#client/element/comment/store/commentsSelector.ts';
import { getHasImageToShow } from '#client/element/image/imageElementUtils.ts';
import { getElementChildrenSorted } from '#client/element/selectors/elementChildrenSelector.ts';
import { boardVisibleElementGraphSelector } from '#client/element/selectors/elementGraphSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserQuickNotesRootId, getLastCheckedQuickNotes } from '#client/user/currentUserSelector.ts';
import { getCreatedTime, getCreationPlatform, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { isApplicationPlatformMobile } from '#common/platform/applicationPlatformUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

const getChildren = getElementChildrenSorted();

/** A picture has its place only once its file is stored, or can be shown from this device. */
export const getQuickNotesChildIds = createShallowSelector(
  (state: RootState) => getChildren(state, { elementId: getCurrentUserQuickNotesRootId(state) }),
  getAttachments,
  getElements,
  (children, attachments, elements) =>
    compact(
      children
        .filter((element) => {
          const attachment = findAttachment(attachments, elements, getElementId(element) ?? '');
          return !isImage(element) || getHasImageToShow({ element, attachment });
        })
        .map(getElementId)
        .toArray(),
    ),
);

const getQuickNotesElementsDeep = createShallowSelector(
  getElements,
  boardVisibleElementGraphSelector,
  getCurrentUserQuickNotesRootId,
  (elements, graph, rootId = '') => compact((graph[rootId] ?? []).map((id) => elements.get(id))),
);

/** What has come from a phone since the popup was last closed. A to-do list counts once. */
export const getNewQuickNotesCountSelector = createShallowSelector(
  getQuickNotesElementsDeep,
  getLastCheckedQuickNotes,
  (elements, lastChecked = 0) =>
    elements.filter(
      (element) =>
        !isTask(element) &&
        (getCreatedTime(element) ?? 0) > lastChecked &&
        isApplicationPlatformMobile(getCreationPlatform(element)),
    ).length,
);

export const getQuickNotesMatchIds = createShallowSelector(
  getQuickNotesElementsDeep,
  getCommentsByThread,
  (_state: RootState, query: string | null | undefined) => query,
  (elements, threads, query) => contentSearch({ query, elements, threads }),
);
