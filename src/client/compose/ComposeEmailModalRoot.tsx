import { useState } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTemplateCollectionBoard } from '#common/templates/templateUtil.ts';
import { StyledButton } from '../components/buttons/StyledButton.tsx';
import { OutboxHint } from '../components/emailVerification/OutboxHint.tsx';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { VerificationIllustration } from '../user/account/emailVerification/VerificationIllustration.tsx';
import { canManageBoard } from '../workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { suggestPushNotifications } from '../workspace/header/workspaceToolsHeader/notifications/pushPopup/pushSuggestionActions.ts';
import { ComposeEmailForm } from './ComposeEmailForm.tsx';
import type { BoardShare } from './composeRoute.ts';

type ComposeProps = { share?: BoardShare; board: MaybeElement; close?: () => void };

const getSharePromise = (board: MaybeElement) =>
  isTemplateCollectionBoard(board)
    ? "We'll notify you when they add a template"
    : "We'll notify you when they view or edit the board";

export function ComposeEmailModalRoot({ share, board, close }: ComposeProps) {
  const [isSent, setIsSent] = useState(false);
  const dispatch = useAppDispatch();
  const getsNews = useAppSelector((state) => canManageBoard(state, share?.boardId));
  const heading = share ? `Invite people to ${getTitle(board) || 'this board'}` : 'Invite people to Quorvine';
  if (!isSent) return <ComposeEmailForm heading={heading} share={share} onSent={() => setIsSent(true)} />;

  function leave() {
    close?.();
    // The sender was promised word of views and edits, which comes as notifications.
    if (getsNews && !isTemplateCollectionBoard(board)) dispatch(suggestPushNotifications());
  }

  return (
    <div className="ComposeEmailSuccess">
      <VerificationIllustration isVerified />
      <h2>Your invite has been sent</h2>
      {getsNews && <p>{getSharePromise(board)}</p>}
      <OutboxHint />
      <StyledButton className="primary full-width" autoFocus onClick={leave}>
        OK
      </StyledButton>
    </div>
  );
}
