import { useState } from 'react';
import type { ElementDeleteResult } from '#common/api/adminApi.ts';
import { Link } from '../../routing/Link.tsx';
import { getAdminElementPath } from '../adminPaths.ts';
import { AdminDashboardForm, AdminField, type FormValues } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { deleteElementsByIds } from './adminUserService.ts';
import type { UserSectionProps } from './userSectionProps.ts';

const linkToElement = (id?: string) => id && <Link to={getAdminElementPath(id)}>{id}</Link>;

export function AdminDashboardUserSummaryContent({ user }: UserSectionProps) {
  const [results, setResults] = useState<Record<string, ElementDeleteResult>>();

  async function remove({ ids = '' }: FormValues) {
    if (!window.confirm('Are you sure you want to delete?')) return;
    setResults(await deleteElementsByIds(ids.split(/[\s,]+/), user._id));
  }

  return (
    <>
      <h2>Root boards</h2>
      <AdminDashboardSummaryTable
        entries={{
          Workspace: linkToElement(user.rootBoardId),
          'Quick notes': linkToElement(user.quickNotesRootId),
          'Template collections': linkToElement(user.templateRootId),
        }}
      />
      <h2>Delete elements</h2>
      <p>What lies in an element goes with it. Uploaded files stay in storage.</p>
      <AdminDashboardForm submitLabel="Delete" onSubmit={remove}>
        <AdminField label="Element ids" name="ids" placeholder="Separated by commas or spaces" required />
      </AdminDashboardForm>
      {results && (
        <AdminTable
          rows={Object.entries(results)}
          getKey={([id]) => id}
          columns={{
            ID: ([id]) => linkToElement(id),
            Type: ([, { type }]) => type,
            'Delete Status': ([, { success }]) => (success ? 'SUCCESS' : 'FAILED'),
            Details: ([, { message }]) => message,
          }}
        />
      )}
    </>
  );
}
