import { useEffect, useState } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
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

  return (
    <>
      <UserSelectionInput
        {...candidates}
        filterUserIds={editorIds}
        submitLabel="Send invite"
        autoFocus={!isMobile}
        onFocus={isVerified || !isMobile ? undefined : askForVerification}
        onAddUser={({ user }) => whenVerified(() => addUserAsEditor(boardId, user))}
        onSubmitText={({ inputText }) => whenVerified(() => submitAddEditorInputText(boardId, inputText))}
      />
      {verificationModal}
      <LinkButton className="compose-link" onClick={isVerified || !isMobile ? composeInvite : askForVerification}>
        Invite with a message, or only to comment or view
      </LinkButton>
    </>
  );
}
