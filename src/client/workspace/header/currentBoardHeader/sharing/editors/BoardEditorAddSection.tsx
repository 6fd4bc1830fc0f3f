import { useEffect } from 'react';
import { LinkButton } from '../../../../../components/buttons/LinkButton.tsx';
import { UserSelectionInput } from '../../../../../components/form/fields/userSelectionInput/UserSelectionInput.tsx';
import { getCandidateSources } from '../../../../../components/form/fields/userSelectionInput/userSelectionInputSelector.ts';
import { buildShareComposeUrl } from '../../../../../compose/composeRoute.ts';
import { openSheet } from '../../../../../mobile/structural/sheet/sheetActions.ts';
import { SheetType } from '../../../../../mobile/structural/sheet/sheetTypes.ts';
import { selectIsMobileAppMode } from '../../../../../platform/platformSelector.ts';
import { navigateToUrl, openEmailVerificationModal } from '../../../../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import { LoadableEmailVerificationRequiredModal } from '../../../../../user/account/emailVerification/loadableVerificationViews.ts';
import { isCurrentUserEmailVerified } from '../../../../../user/currentUserSelector.ts';
import { currentBoardEditorUserIdsSelector } from '../../shareUtil/boardAvatarsSelector.ts';
import { useLeaveShareModal } from '../useLeaveShareModal.ts';
import { addUserAsEditor, submitAddEditorInputText } from './boardEditorPanelActions.ts';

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

  // On the desktop its modal asks for the verification itself, and goes on once that is done.
  const composeInvite = () => leaveFor(navigateToUrl(buildShareComposeUrl(boardId)));

  function askForVerification() {
    if (!isMobile) return leaveFor(openEmailVerificationModal());
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    dispatch(openSheet(SheetType.EmailVerificationRequired));
  }

  return (
    <>
      <UserSelectionInput
        {...candidates}
        filterUserIds={editorIds}
        submitLabel="Send invite"
        autoFocus={isVerified && !isMobile}
        onFocus={isVerified ? undefined : askForVerification}
        onAddUser={({ user }) => addUserAsEditor(boardId, user)}
        onSubmitText={({ inputText }) => submitAddEditorInputText(boardId, inputText)}
      />
      <LinkButton className="compose-link" onClick={isVerified || !isMobile ? composeInvite : askForVerification}>
        Invite with a message, or only to comment or view
      </LinkButton>
    </>
  );
}
