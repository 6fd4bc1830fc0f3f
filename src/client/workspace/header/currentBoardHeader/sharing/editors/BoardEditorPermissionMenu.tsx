import { useState } from 'react';
import { getElementId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBlocked, isFeedbackOnlyAccess, isOwner, isReadOnly } from '#common/permissions/permissionUtil.ts';
import { getGivenName, getUserEmail, isInvitedUser } from '#common/users/utils/userPropertyUtils.ts';
import { Button } from '../../../../../components/buttons/Button.tsx';
import { StyledButton } from '../../../../../components/buttons/StyledButton.tsx';
import { navigateToBoard } from '../../../../../routing/navigationActions.ts';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import { classNames } from '../../../../../utils/classNames.ts';
import { getCurrentBoardPermissions } from '../../../../../utils/permissions/permissionsSelector.ts';
import { useLeaveShareModal } from '../useLeaveShareModal.ts';
import { type AccessChoice, type AccessRequest, getAccessChoices } from './boardEditorPermissionUtils.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';
import './BoardEditorPermissionMenu.scss';

type MenuProps = { editor: BoardEditorEntry; onChange: (request: AccessRequest) => void };

function describeAccess(permission: number) {
  if (isReadOnly(permission)) return 'view';
  return isFeedbackOnlyAccess(permission) ? 'comment on' : 'edit';
}

function InheritedAccess({ editor: { user, permission, sharedBoard } }: Pick<MenuProps, 'editor'>) {
  const leaveFor = useLeaveShareModal();
  const isPending = isInvitedUser(user) && !isBlocked(permission);
  const ability = isBlocked(permission)
    ? 'cannot open'
    : `${isPending ? 'will be able to' : 'can'} ${describeAccess(permission)}`;

  return (
    <>
      <p>
        {isPending && 'Once they create an account, '}
        <strong>{getGivenName(user) || getUserEmail(user)}</strong> {ability} this board because it’s inside{' '}
        <strong>{getTitle(sharedBoard) || 'another board'}</strong>
      </p>
      <Button
        className="choice"
        onClick={() => leaveFor(navigateToBoard({ boardId: getElementId(sharedBoard) ?? '' }))}
      >
        Go to that board to change their access
      </Button>
    </>
  );
}

export function BoardEditorPermissionMenu({ editor, onChange }: MenuProps) {
  const userPermissions = useAppSelector(getCurrentBoardPermissions);
  const [asked, setAsked] = useState<AccessChoice>();

  if (isOwner(editor.permission)) return <p>Make someone else the owner to change this person’s access</p>;
  if (!editor.isSpecificallyShared) return <InheritedAccess editor={editor} />;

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

  return getAccessChoices(editor, userPermissions).map((choice) => (
    <Button
      key={choice.label}
      className={classNames('choice', { fatal: choice.isFatal })}
      onClick={() => (choice.question ? setAsked(choice) : onChange(choice.request))}
    >
      {choice.label}
    </Button>
  ));
}
