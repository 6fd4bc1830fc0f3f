import { useState } from 'react';
import { getDisplayName } from '#client/user/userUtil.ts';
import { AdminDashboardSummaryTable } from '../../components/AdminDashboardSummaryTable.tsx';
import { AdminDashboardElementConfirmation } from '../../element/AdminDashboardElementConfirmation.tsx';
import { AdminElementLink } from '../../element/AdminElementTable.tsx';
import type { UserSectionProps } from '../userSectionProps.ts';
import { AdminUserContentSearchForm } from './AdminUserContentSearchForm.tsx';
import { AdminUserOrphanedContent } from './AdminUserOrphanedContent.tsx';

export function AdminDashboardUserSummaryContentSearch({ user }: UserSectionProps) {
  const [reason, setReason] = useState('');
  if (!reason) {
    return (
      <>
        <h2>Search through {getDisplayName(user)}'s content?</h2>
        <AdminDashboardElementConfirmation onConfirmation={setReason} />
      </>
    );
  }

  const linkTo = (id?: string) => id && <AdminElementLink id={id} reason={reason} />;
  return (
    <>
      <h2>Root boards</h2>
      <AdminDashboardSummaryTable
        entries={{
          Workspace: linkTo(user.rootBoardId),
          'Quick notes': linkTo(user.quickNotesRootId),
          'Template collections': linkTo(user.templateRootId),
        }}
      />
      <AdminUserOrphanedContent userId={user._id} reason={reason} />
      <AdminUserContentSearchForm userId={user._id} reason={reason} />
    </>
  );
}
