import { useState } from 'react';
import { getShowWelcomeMessage } from '#common/elements/utils/elementPropertyUtils.ts';
import { canRead, isFullAccess } from '#common/permissions/permissionUtil.ts';
import { TransitionGroup } from '../../components/animations/TransitionGroup.tsx';
import { ModalManager } from '../../components/modal/ModalManager.tsx';
import { MODAL_TRANSITION } from '../../components/modal/modalConstants.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getUnconstrainedPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getBoardWelcomeMessageSeen, setBoardWelcomeMessageSeen } from './welcomeMessageLocalPersistenceService.ts';

const LoadableWelcomeMessage = lazyView(async () => (await import('./WelcomeMessage.tsx')).WelcomeMessage);

function isWelcomeMessageDue(state: RootState) {
  const permissions = getUnconstrainedPermissions(state);
  return !!getShowWelcomeMessage(getCurrentBoard(state)) && canRead(permissions) && !isFullAccess(permissions);
}

/** Greets those who visit a board without full access, once on each device. */
export function WorkspaceWelcomeMessageModal({ currentBoardId }: { currentBoardId: string }) {
  const isDue = useAppSelector(isWelcomeMessageDue);
  // For where the storage keeps nothing.
  const [closedBoardId, setClosedBoardId] = useState<string>();
  const isShown = isDue && closedBoardId !== currentBoardId && !getBoardWelcomeMessageSeen(currentBoardId);

  function handleContinue() {
    setBoardWelcomeMessageSeen(currentBoardId);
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
