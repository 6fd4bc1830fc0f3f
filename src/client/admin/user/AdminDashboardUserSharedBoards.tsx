import { useState } from 'react';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { Link } from '../../routing/Link.tsx';
import { getAdminElementPath } from '../adminPaths.ts';
import { useAdminData } from '../adminRequests.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardMessageBox, RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';
import { describePermission } from '../element/describePermission.ts';
import { fetchSharedBoards, removeFromBoard } from './adminUserService.ts';
import type { UserSectionProps } from './userSectionProps.ts';

export function AdminDashboardUserSharedBoards({ user: { _id: userId } }: UserSectionProps) {
  const { data: boards = [], loading, error } = useAdminData(fetchSharedBoards, userId);

  const [removedIds, setRemovedIds] = useState<string[]>([]);

  return (
    <>
      <AdminDashboardMessageBox>
        When "removed" from a shared board, the user will instead be <code>BLOCKED</code>, giving them a permission of{' '}
        {ACCESS_BITS.BLOCKED} rather than being removed from the ACL.
      </AdminDashboardMessageBox>
      <AdminTable
        rows={boards}
        getKey={({ boardId }) => boardId}
        columns={{
          Board: ({ boardId, title }) => <Link to={getAdminElementPath(boardId)}>{title || boardId}</Link>,
          Owner: ({ owner }) => owner && <AdminDashboardUserFetchLink userId={owner} />,
          Rights: ({ permission }) => describePermission(permission),
          Action: ({ boardId, inTrash }) =>
            removedIds.includes(boardId) ? (
              'The user has been successfully removed from this board.'
            ) : inTrash ? (
              "This board is in the trash, so there's no need to remove the user from it."
            ) : (
              <ActionButton
                id={`shared-board-actions-${boardId}`}
                destructive
                title="Remove from board"
                action={() => removeFromBoard(userId, boardId).then(() => setRemovedIds([...removedIds, boardId]))}
              />
            ),
        }}
      />
      {boards.length === 0 && !loading && !error && <p>No boards are shared with this user.</p>}
      <RequestStatus loading={loading} error={error && "Failed to retrieve the user's shared boards"} />
    </>
  );
}
