/*
 * Shows a logged-in user what an invitation link offers and accepts it on request. useInvitation
 * looks up the code; its answer leads straight to an open board, to a notice that the invitation
 * cannot be used, or to a comparison of the invited address with the user's own. Accepting calls
 * the service and then navigates to the board it names, or else to the root workspace. "Use
 * another account" logs out through logoutAndStay.
 */
import { useEffect, useState } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { PageLoader } from '#client/components/loaders/PageLoader.tsx';
import { navigateToRootWorkspace, redirectToBoard } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserEmail } from '#client/user/currentUserSelector.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { acceptInvitation } from '../../authActions.ts';
import { logoutAndStay } from '../../authLogoutActions.ts';
import { AccountScreen } from '../AccountScreen.tsx';
import { useInvitation } from './useInvitation.ts';

/**
 * The way on when there is nothing to accept: for a failed lookup and for an account the
 * invitation is not open to.
 */
function HomeButton() {
  const dispatch = useAppDispatch();
  return (
    <StyledButton className="primary full-width" autoFocus onClick={() => dispatch(navigateToRootWorkspace(true))}>
      Go to your boards
    </StyledButton>
  );
}

/** Where an invitation's link leads somebody who is logged in, maybe with another address than the invited one. */
export function AcceptInvitation({ inviteCode }: { inviteCode: string }) {
  const dispatch = useAppDispatch();
  const ownEmail = useAppSelector(getCurrentUserEmail);
  const { email, isForOthers, openBoardId, isVoid, failure } = useInvitation(inviteCode);
  const [isBusy, setIsBusy] = useState(false);
  const [refusal, setRefusal] = useState<string>();

  // Navigation is a side effect, so it waits for the effect phase; the render below shows the
  // loader until the board takes over.
  useEffect(() => {
    if (openBoardId) dispatch(redirectToBoard({ boardId: openBoardId }));
  }, [dispatch, openBoardId]);

  // After a success the button stays busy while the navigation runs, so it does not invite a
  // second press. A failure sets the message first and then frees the button for another try.
  function accept() {
    setIsBusy(true);
    acceptInvitation(inviteCode).then(
      ({ boardId }) => dispatch(boardId ? redirectToBoard({ boardId }) : navigateToRootWorkspace(true)),
      (error) => {
        setRefusal(describeFailure(error, 'Something went wrong. Please try again.'));
        setIsBusy(false);
      },
    );
  }

  // The lookup gives an empty object at first, so having neither email nor failure means that it
  // is still running.
  if (openBoardId || !(email || failure)) return <PageLoader />;
  // Past the loader, a missing email means that the lookup failed. A void code gets its own
  // heading and text; other failures show the message from useInvitation.
  if (!email) {
    return (
      <AccountScreen heading={isVoid ? 'This invitation is over' : 'You are invited'}>
        <p>
          {isVoid
            ? 'It was accepted already, or is too old. What is shared with you lies on your home board.'
            : failure}
        </p>
        <HomeButton />
      </AccountScreen>
    );
  }

  // Three cases follow. The invited account itself can accept; another account can open the board
  // if isForOthers is set; without it, only the way home and the change of account are offered.
  const isOwn = email === ownEmail;
  return (
    <AccountScreen heading="You are invited">
      {isOwn ? (
        <p>Accept the invitation to see what was shared with you. That also verifies your email address.</p>
      ) : (
        <p>
          The invitation was sent to <b>{email}</b>
          {isForOthers ? '.' : ', and opens nothing to other accounts.'} You are logged in as <b>{ownEmail}</b>.
        </p>
      )}
      {refusal && (
        <p className="error" role="alert">
          {refusal}
        </p>
      )}
      {isOwn || isForOthers ? (
        <StyledButton className="primary full-width" autoFocus busy={isBusy} onClick={accept}>
          {isOwn ? 'Accept the invitation' : 'Open the board with this account'}
        </StyledButton>
      ) : (
        <HomeButton />
      )}
      <p className="other-way-in">
        <LinkButton onClick={() => dispatch(logoutAndStay())}>Use another account</LinkButton>
      </p>
    </AccountScreen>
  );
}
