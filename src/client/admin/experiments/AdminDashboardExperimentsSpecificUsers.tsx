import { useState } from 'react';
import type { ExperimentUsersResult } from '#common/api/adminApi.ts';
import { AdminDashboardForm, AdminField, AdminSelect, type FormValues } from '../components/AdminDashboardForm.tsx';
import { updateExperimentUsers } from './adminExperimentsService.ts';

const countUsers = (count: number) => `${count} ${count > 1 ? 'users' : 'user'}`;

function describeResult({ addedUsers, removedUsers }: ExperimentUsersResult) {
  if (addedUsers > 0) return `Added ${countUsers(addedUsers)} to experiment.`;
  return removedUsers > 0 ? `Removed ${countUsers(removedUsers)} from experiment.` : 'No users modified.';
}

export function AdminDashboardExperimentsSpecificUsers({ _id }: { _id: string }) {
  const [result, setResult] = useState<ExperimentUsersResult>();

  async function save({ mode, emails = '' }: FormValues) {
    const lines = emails.split('\n').filter(Boolean);
    setResult(await (mode === 'ADD' ? updateExperimentUsers(_id, lines, []) : updateExperimentUsers(_id, [], lines)));
  }

  return (
    <>
      <h2>Add / remove users from experiment</h2>
      <AdminField label="ID:" value={_id} disabled />
      <AdminDashboardForm submitLabel="Save" successMessage={result && describeResult(result)} onSubmit={save}>
        <AdminSelect label="Action:" name="mode" options={{ ADD: 'Add users', REMOVE: 'Remove users' }} />
        <label className="AdminField">
          <span>Emails:</span>
          <textarea name="emails" rows={3} placeholder="User email addresses. One per line." />
        </label>
      </AdminDashboardForm>
    </>
  );
}
