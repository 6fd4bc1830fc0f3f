import { useEffect, useEffectEvent } from 'react';
import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { AuthenticatedContainer } from '../auth/AuthenticatedContainer.tsx';
import type { ManagedModalProps } from '../components/modal/ModalManager.tsx';
import { RouteModalRootAuthenticated } from '../components/modal/RouteModalRootAuthenticated.tsx';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { useFetchedBoard } from '../element/useFetchedBoard.ts';
import type { RouteViewProps } from '../routing/matchRoutes.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { EmailVerificationRequiredContent } from '../user/account/emailVerification/EmailVerificationRequiredContent.tsx';
import { refreshCurrentUser } from '../user/currentUserInitialisation.ts';
import { isCurrentUserEmailVerified } from '../user/currentUserSelector.ts';
import { ComposeEmailModalRoot } from './ComposeEmailModalRoot.tsx';
import { composeModalClosed } from './composeModalActions.ts';
import { readBoardShare } from './composeRoute.ts';
import { SelectGoogleContactsModal } from './contacts/SelectGoogleContactsModal.tsx';
import './ComposeModalRoot.scss';

/** Shows the form or the contact picker, and keeps what has been entered on the way from one to the other. */
export function ComposeModalRoot({ location, routes, close }: RouteViewProps & ManagedModalProps) {
  const dispatch = useAppDispatch();
  const isVerified = useAppSelector(isCurrentUserEmailVerified);
  const share = readBoardShare(location.query, useAppSelector(getCurrentBoardId));
  const board = useFetchedBoard(share?.boardId);
  const isRootBoard = isRootBoardElement(board);
  const isBackFromAuthorisation = 'success' in location.query;
  const closeModal = useEffectEvent(() => close?.());

  useEffect(() => () => void dispatch(composeModalClosed()), [dispatch]);

  useEffect(() => {
    if (isRootBoard) closeModal();
  }, [isRootBoard]);

  useEffect(() => {
    if (isBackFromAuthorisation) void dispatch(refreshCurrentUser());
  }, [dispatch, isBackFromAuthorisation]);

  if (isRootBoard) return null;

  function getContent() {
    if (!isVerified) return <EmailVerificationRequiredContent close={close} />;
    if (routes.at(-1)?.path === ROUTE_PATHS.COMPOSE_CONTACTS)
      return <SelectGoogleContactsModal isShare={Boolean(share)} />;
    return <ComposeEmailModalRoot share={share} board={board} close={close} />;
  }

  return (
    <AuthenticatedContainer>
      <RouteModalRootAuthenticated className="ComposeModalRoot" alignTop showBack={!share} close={close}>
        {getContent()}
      </RouteModalRootAuthenticated>
    </AuthenticatedContainer>
  );
}
