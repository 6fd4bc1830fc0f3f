import { useEffect, useState } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { OutboxHint } from '#client/components/emailVerification/OutboxHint.tsx';
import { StyledFieldInfoText } from '#client/components/form/fields/StyledFieldInfoText.tsx';
import { UserSelectionInput } from '#client/components/form/fields/userSelectionInput/UserSelectionInput.tsx';
import { getCandidateSources } from '#client/components/form/fields/userSelectionInput/userSelectionInputSelector.ts';
import { buildShareComposeUrl } from '#client/compose/composeRoute.ts';
import { openSheet } from '#client/mobile/structural/sheet/sheetActions.ts';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { LoadableEmailVerificationRequiredModal } from '#client/user/account/emailVerification/loadableVerificationViews.ts';
import { isCurrentUserEmailVerified } from '#client/user/currentUserSelector.ts';
import { currentBoardEditorUserIdsSelector } from '../../shareUtil/boardAvatarsSelector.ts';
import { canManageCurrentBoard, getPublishingBoard } from '../boardSharingSelector.ts';
import { useLeaveShareModal } from '../useLeaveShareModal.ts';
import { addUserAsEditor, submitAddEditorInputText } from './boardEditorPanelActions.ts';

/** On the desktop an invite can be written before the address is verified: it leaves once that is done. */
function useVerificationBeforeInvite(isVerified: boolean) {
  const [request, setRequest] = useState<{ resolve: () => void; reject: (reason: Error) => void }>();

  useEffect(() => {
    if (!isVerified) return;
    request?.resolve();
    setRequest(undefined);
  }, [isVerified, request]);

  async function whenVerified(send: () => Promise<unknown>) {
    if (!isVerified) await new Promise<void>((resolve, reject) => setRequest({ resolve, reject }));
    return send();
  }

  function giveUp() {
    request?.reject(new Error('Verify your email address to send this invite'));
    setRequest(undefined);
  }

  return { whenVerified, verificationModal: request && <LoadableEmailVerificationRequiredModal close={giveUp} /> };
}

export function BoardEditorAddSection({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const leaveFor = useLeaveShareModal();
  const candidates = useAppSelector(getCandidateSources);
  const editorIds = useAppSelector(currentBoardEditorUserIdsSelector);
  const isVerified = useAppSelector(isCurrentUserEmailVerified);
  const canManage = useAppSelector(canManageCurrentBoard);
  const hasLink = useAppSelector((state) => Boolean(getPublishingBoard(state)));
  const [hasSentLink, setHasSentLink] = useState(false);

  useEffect(() => {
    if (!isVerified && !isMobile) void LoadableEmailVerificationRequiredModal.preload();
  }, [isVerified, isMobile]);

  const { whenVerified, verificationModal } = useVerificationBeforeInvite(isVerified);

  // On the desktop the invite's own modal asks for the verification, and goes on once that is done.
  const composeInvite = () => leaveFor(navigateToUrl(buildShareComposeUrl(boardId)));

  function askForVerification() {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    dispatch(openSheet(SheetType.EmailVerificationRequired));
  }

  /** Who gets the link alone does not come onto the list of editors, which would tell that the invite has left. */
  async function send(request: () => Promise<unknown>) {
    setHasSentLink(false);
    await whenVerified(request);
    setHasSentLink(!canManage);
  }

  if (!canManage && !hasLink)
    return <StyledFieldInfoText>Only the owner and people added as editors can invite others.</StyledFieldInfoText>;

  return (
    <>
      <UserSelectionInput
        {...candidates}
        filterUserIds={editorIds}
        submitLabel="Send invite"
        autoFocus={!isMobile}
        onFocus={isVerified || !isMobile ? undefined : askForVerification}
        onAddUser={({ user }) => send(() => addUserAsEditor(boardId, user))}
        onSubmitText={({ inputText }) => send(() => submitAddEditorInputText(boardId, inputText))}
      />
      {verificationModal}
      {!canManage && (
        <StyledFieldInfoText className="link-invite-info">
          <span role="status">
            {hasSentLink ? 'The link to this board has been sent.' : 'They get the link to this board by email.'}
          </span>
          {hasSentLink && <OutboxHint />}
        </StyledFieldInfoText>
      )}
      <LinkButton className="compose-link" onClick={isVerified || !isMobile ? composeInvite : askForVerification}>
        {canManage ? 'Invite with a message, or only to comment or view' : 'Invite with a message'}
      </LinkButton>
    </>
  );
}
