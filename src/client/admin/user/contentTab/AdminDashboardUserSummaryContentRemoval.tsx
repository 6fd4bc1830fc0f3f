import { partition } from 'es-toolkit';
import { useState } from 'react';
import type { DeletedAssetResult, ElementDeleteResult } from '#common/api/adminApi.ts';
import { AdminDashboardForm, AdminField, type FormValues } from '../../components/AdminDashboardForm.tsx';
import { AdminTable } from '../../components/AdminTable.tsx';
import { AdminElementLink } from '../../element/AdminElementTable.tsx';
import type { UserSectionProps } from '../userSectionProps.ts';
import { deleteElementsByIds } from './adminContentService.ts';

type AssetListProps = { className: string; title: string; assets: DeletedAssetResult[] };

const AssetList = ({ className, title, assets }: AssetListProps) =>
  assets.length > 0 && (
    <>
      <span className={className}>{title}</span>
      <ul>
        {assets.map(({ s3Key, code, message }) => (
          <li key={s3Key}>
            <code>{s3Key}</code> {[code, message].filter(Boolean).join(': ')}
          </li>
        ))}
      </ul>
    </>
  );

function DeleteDetails({ message, assets = [] }: ElementDeleteResult) {
  const [deleted, kept] = partition(assets, ({ success }) => success);
  return (
    <>
      {message}
      <AssetList className="success" title="Successfully deleted assets:" assets={deleted} />
      <AssetList className="error" title="Failed to delete assets:" assets={kept} />
    </>
  );
}

export function AdminDashboardUserSummaryContentRemoval({ user }: UserSectionProps) {
  const [results, setResults] = useState<Record<string, ElementDeleteResult>>();

  async function remove({ ids = '', full }: FormValues) {
    if (!window.confirm(full ? 'Are you sure you want to delete for good?' : 'Are you sure you want to delete?'))
      return;
    setResults(undefined);
    setResults(await deleteElementsByIds(ids.split(/[\s,]+/).filter(Boolean), user._id, !!full));
  }

  return (
    <section className="AdminDashboardUserSummaryContentUpdate delete-elements">
      <h2>Delete elements</h2>
      <p>What lies in an element goes with it. Unless it is deleted for good, it can be restored from its own page.</p>
      <AdminDashboardForm submitLabel="Delete" onSubmit={remove}>
        <AdminField label="Element ids" name="ids" placeholder="Separated by commas or spaces" required />
        <AdminField type="checkbox" label="For good, with comments and uploaded files" name="full" />
      </AdminDashboardForm>
      {results && (
        <AdminTable
          className="delete-results-table"
          rows={Object.entries(results).map(([id, result], index) => ({ id, position: index + 1, ...result }))}
          getKey={({ id }) => id}
          columns={{
            '': ({ position }) => position,
            ID: ({ id }) => <AdminElementLink id={id} />,
            Type: ({ type }) => type,
            'Delete Status': ({ success }) =>
              success ? <span className="success">SUCCESS</span> : <span className="error">FAILED</span>,
            Details: (result) => <DeleteDetails {...result} />,
          }}
        />
      )}
    </section>
  );
}
