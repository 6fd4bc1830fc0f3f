import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementCreateAction, ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_MOVE_MULTI, ElementCreationSource } from '#common/elements/elementConstants.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isMoveToOrFromTrash } from '../../element/actions/elementMoveActionUtil.ts';
import { isDesktopApp } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { LOCATION_CHANGE } from '../../routing/routingConstants.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { intercomService } from './intercomService.ts';

const CREATION_SOURCE_EVENTS: Partial<Record<ElementCreationSource, string>> = {
  [ElementCreationSource.QUICK_LINE]: 'used-quick-line',
  [ElementCreationSource.IMAGE_SEARCH]: 'used-image-search',
  [ElementCreationSource.DOUBLE_CLICK]: 'created-card-doubleclick',
};

export const getDesktopSighting = (state: RootState) =>
  isDesktopApp(getPlatformDetailsSelector(state))
    ? { 'last-seen-on-electron': Math.floor(getCurrentTime() / SECOND) }
    : {};

function trackNavigate(state: RootState) {
  const [boardId, userId] = [getCurrentBoardId(state), getCurrentUserId(state)];
  if (!boardId) return;
  const others = getUsers(state).count((user, id) => id !== userId && user.get('currentBoardId') === boardId);
  if (others > 0) intercomService.trackEvent('live-shared-board', { users_count: others + 1 });
}

function trackElementCreate({ elementType, creationSource }: ElementCreateAction) {
  intercomService.trackEvent(`created-${elementType.toLowerCase()}`);
  const sourceEvent = creationSource && CREATION_SOURCE_EVENTS[creationSource];
  if (sourceEvent) intercomService.trackEvent(sourceEvent);
  intercomService.update();
}

/** The actions of other people come through here too. */
export function sendChatEvents(action: AppAction, state: RootState) {
  for (const member of flattenBatch(action)) {
    if (member.type === USER_NAVIGATE) trackNavigate(state);
    if (member.type === LOCATION_CHANGE) intercomService.update(getDesktopSighting(state));
    if (isAction<ElementCreateAction>(member, ELEMENT_CREATE) && !action.remote) trackElementCreate(member);
    if (isAction<ElementMoveMultiAction>(member, ELEMENT_MOVE_MULTI) && member.moves.some(isMoveToOrFromTrash)) {
      intercomService.update();
    }
  }
}
