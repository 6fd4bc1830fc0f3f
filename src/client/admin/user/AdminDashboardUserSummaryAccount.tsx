import { getUserGroup } from '#common/userGroups/getUserGroup.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardForm, AdminField } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { readElementId } from '../element/readElementId.ts';
import { handOverBoards, lockAccount, unlockAccount, updateEmail } from './adminUserService.ts';
import type { UserSectionProps } from './userSectionProps.ts';

function describeStatus({ isLocked, isRegistered, isInvited }: UserSectionProps['user']) {
  if (isLocked) return 'Locked';
  if (isRegistered) return 'Active';
  return isInvited ? 'Invited' : 'No account';
}

const EmailForm = ({ user, loadUser }: UserSectionProps) => (
  <>
    <h2>Sign-in address</h2>
    <AdminDashboardForm
      submitLabel="Save"
      successMessage="email updated"
      onSubmit={({ email }) => updateEmail(user._id, email).then(loadUser)}
    >
      <AdminField label="Email" name="email" defaultValue={user.email} />
    </AdminDashboardForm>
  </>
);

const LockAccountForm = ({ user, loadUser }: UserSectionProps) => (
  <>
    <h2>Lock the account</h2>
    <p>The user is logged out everywhere, can't log in again, and gets no more emails.</p>
    <AdminDashboardForm
      submitLabel="Lock account"
      successMessage={user.isLocked ? 'account locked' : undefined}
      onSubmit={({ reason }) => lockAccount(user._id, reason).then(loadUser)}
    >
      <AdminField label="Reason for lock" name="reason" />
    </AdminDashboardForm>
    {user.isLocked && <ActionButton title="Unlock account" action={() => unlockAccount(user._id).then(loadUser)} />}
  </>
);

const HandOverSection = ({ userId }: { userId: string }) => (
  <>
    <h2>Hand over boards</h2>
    <p>
      Each board that others can edit becomes theirs: it goes to whoever has edited it last. All other boards stay in
      this account.
    </p>
    <ActionButton
      destructive
      title="Hand over boards"
      doneMessage="handed over"
      action={() => handOverBoards(userId)}
    />
  </>
);

const AdminDashboardUserSummaryBulkExportForm = ({ userId }: { userId: string }) => (
  <>
    <h2>Bulk export</h2>
    <p>A PDF of the board and of each board below it. The link to them is emailed to you.</p>
    <AdminDashboardForm
      submitLabel="Export"
      successMessage="export started"
      waitsForInput
      onSubmit={async ({ boardId }) => mediaService.export.bulkExportBoard({ userId, boardId: readElementId(boardId) })}
    >
      <AdminField label="BoardId" name="boardId" required />
    </AdminDashboardForm>
  </>
);

export const AdminDashboardUserSummaryAccount = ({ user, loadUser }: UserSectionProps) => (
  <>
    <AdminDashboardSummaryTable
      entries={{
        Status: describeStatus(user),
        Role: user.role,
        'Email verified': user.isEmailVerified ? 'Yes' : 'No',
        'New email, not verified yet': user.newEmail,
        'User group': getUserGroup(user._id),
        'Last access': <AdminDashboardTimestamp timestamp={user.lastAccessDate} />,
      }}
    />
    {user.isRegistered && (
      <>
        <EmailForm user={user} loadUser={loadUser} />
        <LockAccountForm user={user} loadUser={loadUser} />
        {user.isLocked && <HandOverSection userId={user._id} />}
        <AdminDashboardUserSummaryBulkExportForm userId={user._id} />
      </>
    )}
  </>
);
