/*
 * Keeps the paging and clearing marks of the trash tabs in `meta`. For a fetched page the default
 * transition has already set the status, and this reducer adds what the answer says about further
 * pages. The clearing actions change the marks of the personal tab alone.
 */
import {
  TRASH_CLEAR_COMPLETE,
  TRASH_CLEAR_FAILED,
  TRASH_CLEAR_START,
  TRASH_TABS,
} from '#client/workspace/toolbar/trash/trashConstants.ts';
import type { ResourcesFetchedAction } from '../asyncResourceActions.ts';
import { AsyncResourceType, RESOURCES_FETCHED } from '../asyncResourceConstants.ts';
import type { AsyncResourceEntities, AsyncResourceEntity, TrashPageMarks } from '../asyncResourceTypes.ts';
import { updateEntities } from './asyncResourceEntityReducer.ts';

type TrashClearAction = { type: typeof TRASH_CLEAR_START | typeof TRASH_CLEAR_COMPLETE | typeof TRASH_CLEAR_FAILED };

function handleResourcesFetched(tabs: AsyncResourceEntities, { resource, ids, data }: ResourcesFetchedAction) {
  // Fetched actions of other kinds arrive here too, and their ids are not tabs.
  if (resource !== AsyncResourceType.trash) return tabs;

  const { hasMore, hasOlderTrash, earliestTimestamp }: TrashPageMarks = data ?? {};
  // `hasMore` and `earliestTimestamp` follow the latest page, but `hasOlderTrash` sticks: once
  // true, a later page without it does not take it back.
  return updateEntities(tabs, ids, ({ meta }) => ({
    meta: { ...meta, hasMore, earliestTimestamp, hasOlderTrash: hasOlderTrash || meta?.hasOlderTrash },
  }));
}

const updatePersonalTab = (tabs: AsyncResourceEntities, changes: AsyncResourceEntity['meta']) =>
  updateEntities(tabs, [TRASH_TABS.PERSONAL], ({ meta }) => ({ meta: { ...meta, ...changes } }));

export function trashAsyncResourceReducer(
  tabs: AsyncResourceEntities,
  action: ResourcesFetchedAction | TrashClearAction,
): AsyncResourceEntities {
  switch (action.type) {
    case RESOURCES_FETCHED:
      return handleResourcesFetched(tabs, action);
    case TRASH_CLEAR_START:
      return updatePersonalTab(tabs, { clearing: true });
    case TRASH_CLEAR_COMPLETE:
      // This `fetched` is the mark inside `meta`; the entity's own `fetched` flag is left alone.
      return updatePersonalTab(tabs, { clearing: false, fetched: false, hasMore: false });
    case TRASH_CLEAR_FAILED:
      return updatePersonalTab(tabs, { clearing: false });
    default:
      return tabs;
  }
}
