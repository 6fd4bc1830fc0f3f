import { getUserGroup } from '#common/userGroups/getUserGroup.ts';
import { AdminDashboardForm, AdminField } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { lockAccount, updateEmail } from './adminUserService.ts';
import type { UserSectionProps } from './userSectionProps.ts';

function describeStatus({ isLocked, isRegistered, isInvited }: UserSectionProps['user']) {
  if (isLocked) return 'Locked';
  if (isRegistered) return 'Active';
  return isInvited ? 'Invited' : 'No account';
}

export const AdminDashboardUserSummaryAccount = ({ user, loadUser }: UserSectionProps) => (
  <>
    <AdminDashboardSummaryTable
      entries={{
        Status: describeStatus(user),
        Role: user.role,
        'Email verified': user.isEmailVerified ? 'Yes' : 'No',
        'User group': getUserGroup(user._id),
        'Last access': <AdminDashboardTimestamp timestamp={user.lastAccessDate} />,
      }}
    />
    {user.isRegistered && (
      <>
        <h2>Sign-in address</h2>
        <AdminDashboardForm
          submitLabel="Save"
          successMessage="email updated"
          onSubmit={({ email }) => updateEmail(user._id, email).then(loadUser)}
        >
          <AdminField label="Email" name="email" defaultValue={user.email} />
        </AdminDashboardForm>
        <h2>Lock the account</h2>
        <p>The user is logged out everywhere and can't log in again.</p>
        <AdminDashboardForm
          submitLabel="Lock account"
          successMessage="account locked"
          onSubmit={({ reason }) => lockAccount(user._id, reason).then(loadUser)}
        >
          <AdminField label="Reason for lock" name="reason" />
        </AdminDashboardForm>
      </>
    )}
  </>
);
