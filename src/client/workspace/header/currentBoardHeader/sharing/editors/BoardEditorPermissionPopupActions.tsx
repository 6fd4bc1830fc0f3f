import { useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { navigateToBoard } from '#client/routing/navigationActions.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isOwner } from '#common/permissions/permissionUtil.ts';
import { canManageCurrentBoard } from '../boardSharingSelector.ts';
import { removeSharedUser } from '../sharingService.ts';
import { useLeaveShareModal } from '../useLeaveShareModal.ts';
import { BoardEditorPermissionPopupDescription } from './BoardEditorPermissionPopupDescription.tsx';
import { type AccessChoice, type AccessRequest, getAccessChoices } from './boardEditorPermissionUtils.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';
import './BoardEditorPermissionPopup.scss';

type ActionsProps = {
  editor: BoardEditorEntry;
  onChange: (request: AccessRequest) => void;
  /** Given by the phone's sheet, which has words of its own. */
  closeSheet?: () => void;
};

/** What can be decided about an editor, or why nothing can. */
export function BoardEditorPermissionPopupActions({ editor, onChange, closeSheet }: ActionsProps) {
  const userPermissions = useAppSelector(getCurrentBoardPermissions);
  const canManage = useAppSelector(canManageCurrentBoard);
  const leaveFor = useLeaveShareModal();
  const [asked, setAsked] = useState<AccessChoice>();
  // Anybody may leave.
  const mayChange = canManage || editor.isCurrentUser;
  const isInherited = !editor.isSpecificallyShared && !isOwner(editor.permission);

  if (!mayChange || isOwner(editor.permission)) {
    return (
      <>
        {isInherited && <BoardEditorPermissionPopupDescription editor={editor} />}
        <p>
          {mayChange
            ? "Make someone else the owner to change this person's access"
            : "You don't have permission to change the access of other users"}
        </p>
        {closeSheet && (
          <div className="answers">
            <StyledButton className="primary thin" onClick={closeSheet}>
              OK
            </StyledButton>
          </div>
        )}
      </>
    );
  }
  if (isInherited) {
    return (
      <>
        <BoardEditorPermissionPopupDescription editor={editor} />
        <Button
          className="choice"
          onClick={() => leaveFor(navigateToBoard({ boardId: getElementId(editor.sharedBoard) ?? '' }))}
        >
          {closeSheet ? 'Go to that board' : 'Go to that board to change their access'}
        </Button>
      </>
    );
  }

  if (asked) {
    return (
      <>
        <p>{asked.question}</p>
        <div className="answers">
          <StyledButton className="secondary thin" autoFocus onClick={() => setAsked(undefined)}>
            No
          </StyledButton>
          <StyledButton className="primary thin" onClick={() => onChange(asked.request)}>
            Yes
          </StyledButton>
        </div>
      </>
    );
  }

  const choices = getAccessChoices(editor, userPermissions, !!closeSheet).filter(
    ({ request }) => canManage || request === removeSharedUser,
  );
  return choices.map((choice) => (
    <Button
      key={choice.label}
      className={classNames('choice', { fatal: choice.isFatal })}
      onClick={() => (choice.question ? setAsked(choice) : onChange(choice.request))}
    >
      <Icon name={choice.icon} />
      {choice.label}
    </Button>
  ));
}
