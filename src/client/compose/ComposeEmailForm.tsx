import { type SyntheticEvent, useState } from 'react';
import { MAX_INVITE_MESSAGE_LENGTH } from '#common/api/mailApi.ts';
import { splitEmailAddresses } from '#common/utils/stringUtil.ts';
import { multiEmailValidator } from '#common/validation/validators/textValidators.ts';
import { StyledButton } from '../components/buttons/StyledButton.tsx';
import { PrimaryErrorMessage } from '../components/form/FormPrimaryMessage.tsx';
import { SimpleSelectInput } from '../components/form/fields/SimpleSelectInput.tsx';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { navigateToUrl } from '../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { preventDefault } from '../utils/dom/domUtil.ts';
import { currentBoardEditorUserIdsSelector } from '../workspace/header/currentBoardHeader/shareUtil/boardAvatarsSelector.ts';
import { canManageBoard } from '../workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import {
  describeSharingFailure,
  shareBoardWithUsers,
} from '../workspace/header/currentBoardHeader/sharing/sharingService.ts';
import { toMailText } from './composeMessageUtils.ts';
import { addAndRemoveRecipients, composeModalSetEditorState } from './composeModalActions.ts';
import { getComposeModalEditorState, getRecipients } from './composeModalSelector.ts';
import { type BoardShare, buildShareComposeUrl, SHARE_TYPE_PERMISSIONS } from './composeRoute.ts';
import { GoogleContactsButton } from './contacts/GoogleContactsButton.tsx';
import { sendInviteEmails } from './inviteService.ts';
import { UserTagInputForm } from './recipients/UserTagInputForm.tsx';

const SHARE_TYPE_OPTIONS = [
  { id: 'edit', name: 'Can edit' },
  { id: 'comment', name: 'Can comment' },
  { id: 'view', name: 'Can view' },
];

const sendDraft =
  (share: BoardShare | undefined): AppThunk<Promise<unknown>> =>
  (_dispatch, getState) => {
    const emails = getRecipients(getState());
    const message = toMailText(getComposeModalEditorState(getState()));
    if (!share) return sendInviteEmails({ emails, message, referrerId: getCurrentUserId(getState()) });

    const permissions = SHARE_TYPE_PERMISSIONS[share.type];
    return shareBoardWithUsers({ boardId: share.boardId, addNewUserEmails: emails, permissions, message });
  };

type ComposeEmailFormProps = { heading: string; share?: BoardShare; onSent: () => void };

export function ComposeEmailForm({ heading, share, onSent }: ComposeEmailFormProps) {
  const dispatch = useAppDispatch();
  const recipients = useAppSelector(getRecipients);
  const message = useAppSelector(getComposeModalEditorState);
  const editorIds = useAppSelector(currentBoardEditorUserIdsSelector);
  const isCurrentBoard = useAppSelector(getCurrentBoardId) === share?.boardId;
  const canChoose = useAppSelector((state) => canManageBoard(state, share?.boardId));
  const [typedText, setTypedText] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [failure, setFailure] = useState<string>();

  async function handleSubmit(event: SyntheticEvent) {
    event.preventDefault();
    const problem = multiEmailValidator(typedText)?.message;
    setFailure(problem);
    if (problem || isSending) return;

    dispatch(addAndRemoveRecipients({ addedRecipients: splitEmailAddresses(typedText) }));
    setTypedText('');
    setIsSending(true);
    await dispatch(sendDraft(share)).then(onSent, (error) => setFailure(describeSharingFailure(error)));
    setIsSending(false);
  }

  return (
    <form className="ComposeEmailForm" noValidate onSubmit={handleSubmit}>
      <h2>{heading}</h2>
      <UserTagInputForm
        recipients={recipients}
        emailInputValue={typedText}
        setEmailInputValue={(text) => {
          setTypedText(text);
          setFailure(undefined);
        }}
        onChange={(changes) => dispatch(addAndRemoveRecipients(changes))}
        showSuggestions={Boolean(share)}
        currentBoardUserIds={isCurrentBoard ? editorIds : []}
      />
      <GoogleContactsButton />
      <textarea
        aria-label="Message"
        placeholder="Add a message (optional)"
        maxLength={MAX_INVITE_MESSAGE_LENGTH}
        value={message}
        onChange={(event) => dispatch(composeModalSetEditorState(event.target.value))}
      />
      <PrimaryErrorMessage show={Boolean(failure)} message={failure} />
      <div className="actions">
        {share && canChoose && (
          <SimpleSelectInput
            aria-label="Access"
            options={SHARE_TYPE_OPTIONS}
            value={share.type}
            onChange={({ target }) =>
              dispatch(navigateToUrl(buildShareComposeUrl(share.boardId, target.value), { replaceUrl: true }))
            }
          />
        )}
        {/* Leaving the field makes a pill, which can push the button from under the pointer before the click ends. */}
        <StyledButton type="submit" className="primary" busy={isSending} onMouseDown={preventDefault}>
          Send invite
        </StyledButton>
      </div>
    </form>
  );
}
