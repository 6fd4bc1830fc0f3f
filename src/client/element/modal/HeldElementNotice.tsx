import { canWrite } from '#common/permissions/permissionUtil.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { takeOverElement } from '../../remoteActivity/remoteActivityActions.ts';
import { getRemoteHolderId } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getUsablePermissions } from '../../utils/permissions/permissionsSelector.ts';

type HeldElementNoticeProps = { elementId: string; name: 'document' | 'drawing' };

/** Stands over what is left to whoever is at work on it, maybe this user in another window. */
export function HeldElementNotice({ elementId, name }: HeldElementNoticeProps) {
  const dispatch = useAppDispatch();
  const isOwn = useAppSelector((state) => getRemoteHolderId(state, elementId) === getCurrentUserId(state));
  const canTakeOver = useAppSelector((state) => canWrite(getUsablePermissions(state, { elementId })));

  return (
    <p className="element-modal-notice" role="status">
      {isOwn ? `You are working on this ${name} in another window. ` : `Someone else is working on this ${name}. `}
      {canTakeOver && <LinkButton onClickFn={() => dispatch(takeOverElement(elementId))}>Take over</LinkButton>}
    </p>
  );
}
