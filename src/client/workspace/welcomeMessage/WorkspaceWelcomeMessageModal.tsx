import { useState } from 'react';
import { getShowWelcomeMessage, getWelcomeMessage } from '#common/elements/utils/elementPropertyUtils.ts';
import { canRead, isFullAccess } from '#common/permissions/permissionUtil.ts';
import { TransitionGroup } from '../../components/animations/TransitionGroup.tsx';
import { ModalManager } from '../../components/modal/ModalManager.tsx';
import { MODAL_TRANSITION } from '../../components/modal/modalConstants.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getLockedPreviewBoard } from '../passwordProtected/lockedPreviewSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';
import { getBoardWelcomeMessageSeen, setBoardWelcomeMessageSeen } from './welcomeMessageLocalPersistenceService.ts';

const LoadableWelcomeMessage = lazyView(() => import('./WelcomeMessage.tsx'), 'WelcomeMessage');

/** The owner is greeted where a visitor would be: once past the password. */
const showPublishPreviewWelcomeMessage = (state: RootState) =>
  isPublishPreviewModeEnabledSelector(state) && !getLockedPreviewBoard(state);

function isWelcomeMessageDue(state: RootState) {
  const permissions = getCurrentBoardPermissions(state);
  const isVisitor = isPublishPreviewModeEnabledSelector(state)
    ? showPublishPreviewWelcomeMessage(state)
    : !isFullAccess(permissions);
  const board = getCurrentBoard(state);
  return isVisitor && canRead(permissions) && !!getShowWelcomeMessage(board) && !!getWelcomeMessage(board);
}

/** Greets those who visit a board without full access, once on each device. */
export function WorkspaceWelcomeMessageModal({ currentBoardId }: { currentBoardId: string }) {
  const isDue = useAppSelector(isWelcomeMessageDue);
  const isPreview = useAppSelector(isPublishPreviewModeEnabledSelector);
  // The view remembers the closing too, as the storage may keep nothing.
  const [closedBoardId, setClosedBoardId] = useState<string>();
  const isShown = isDue && closedBoardId !== currentBoardId && !getBoardWelcomeMessageSeen(currentBoardId, isPreview);

  function handleContinue() {
    setBoardWelcomeMessageSeen(currentBoardId, isPreview);
    setClosedBoardId(currentBoardId);
  }

  return (
    <TransitionGroup {...MODAL_TRANSITION}>
      {isShown && (
        <ModalManager key={currentBoardId} preventNavigationToBoard>
          <LoadableWelcomeMessage boardId={currentBoardId} onContinue={handleContinue} />
        </ModalManager>
      )}
    </TransitionGroup>
  );
}
