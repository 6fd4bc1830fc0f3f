import { useMemo, useState } from 'react';
import {
  getCreator,
  getModifiedBy,
  getShowWelcomeMessage,
  getWelcomeMessage,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { canRead, isFullAccess, isOwner } from '#common/permissions/permissionUtil.ts';
import { TransitionGroup } from '../../components/animations/TransitionGroup.tsx';
import { ModalManager } from '../../components/modal/ModalManager.tsx';
import { MODAL_TRANSITION } from '../../components/modal/modalConstants.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { getCurrentBoardShownIds } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import {
  getCurrentBoardPermissions,
  getUnconstrainedPermissions,
} from '../../utils/permissions/permissionsSelector.ts';
import { getLockedPreviewBoard } from '../passwordProtected/lockedPreviewSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';
import { getBoardWelcomeMessageSeen, setBoardWelcomeMessageSeen } from './welcomeMessageLocalPersistenceService.ts';

const LoadableWelcomeMessage = lazyView(() => import('./WelcomeMessage.tsx'), 'WelcomeMessage');

/** A guest who has come to edit is asked to sign up first. On a phone, guests do so when they like. */
const isSignUpAhead = (state: RootState) =>
  getCurrentUserIsGuest(state) && isFullAccess(getUnconstrainedPermissions(state)) && !selectIsMobileAppMode(state);

/** In the preview, the owner is greeted where a visitor would be: once past the password. */
function isForVisitor(state: RootState) {
  if (isPublishPreviewModeEnabledSelector(state)) return !getLockedPreviewBoard(state);
  return isCurrentBoardFetched(state) && !isOwner(getUnconstrainedPermissions(state)) && !isSignUpAhead(state);
}

function isWelcomeMessageDue(state: RootState) {
  const board = getCurrentBoard(state);
  const hasMessage = !!getShowWelcomeMessage(board) && !!getWelcomeMessage(board);
  return hasMessage && canRead(getCurrentBoardPermissions(state)) && isForVisitor(state);
}

/** Whether something on the current board is this user's work. */
function hasWorkedHere(state: RootState) {
  const userId = getCurrentUserId(state);
  const elements = (getCurrentBoardShownIds(state) ?? []).map((id) => getElements(state).get(id));
  return elements.some((element) => [getCreator(element), getModifiedBy(element)].includes(userId));
}

/** Greets people on their first visit to a board, once on each device. */
export function WorkspaceWelcomeMessageModal({ currentBoardId }: { currentBoardId: string }) {
  const { getState } = useAppStore();
  const isDue = useAppSelector(isWelcomeMessageDue);
  const isPreview = useAppSelector(isPublishPreviewModeEnabledSelector);
  // The view remembers the closing too, as the storage may keep nothing.
  const [closedBoardId, setClosedBoardId] = useState<string>();
  // Asked only once: it goes through the whole board, and whoever begins to work has been greeted.
  const isFirstVisit = useMemo(
    () => isDue && !getBoardWelcomeMessageSeen(currentBoardId, isPreview) && (isPreview || !hasWorkedHere(getState())),
    [getState, isDue, isPreview, currentBoardId],
  );
  const isShown = isFirstVisit && closedBoardId !== currentBoardId;

  function handleContinue() {
    setBoardWelcomeMessageSeen(currentBoardId, isPreview);
    setClosedBoardId(currentBoardId);
  }

  return (
    <TransitionGroup {...MODAL_TRANSITION}>
      {isShown && (
        <ModalManager key={currentBoardId} preventNavigationToBoard opensByItself>
          <LoadableWelcomeMessage boardId={currentBoardId} onContinue={handleContinue} />
        </ModalManager>
      )}
    </TransitionGroup>
  );
}
