import { useState } from 'react';
import {
  ALL_PLATFORMS,
  type AppVersionRule,
  ADMIN_VERSION_RULES_ROUTE as url,
  VERSION_MODIFIERS,
} from '#common/api/adminApi.ts';
import { ApplicationType } from '#common/platform/platformTypes.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { http } from '../../utils/services/http/http.ts';
import { useAdminData } from '../adminRequests.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardForm, AdminField, AdminSelect, type FormValues } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';

const PLATFORMS = ['ios', 'android', 'electron', ...Object.values(ApplicationType), ALL_PLATFORMS];

const fetchRules = async () => (await http<{ rules: AppVersionRule[] }>({ url })).data.rules;

export function AdminDashboardAppVersions() {
  const { data: rules = [], loading, error, reload } = useAdminData(fetchRules);
  const [isAdding, setIsAdding] = useState(false);

  async function add(data: FormValues) {
    await http({ method: 'POST', url, data });
    await reload();
    setIsAdding(false);
  }

  const remove = (id: string) => http({ method: 'DELETE', url, params: { id } }).then(reload);

  return (
    <>
      <AdminDashboardHeader>
        <h1>Block app version</h1>
      </AdminDashboardHeader>
      <p>
        This is a list of rules for blacklisting app versions.
        <br />
        The rules dictate which versions are BLOCKED. e.g. the rule "ios &lt;= 3.0.0" means versions older than 3.0.0
        are blocked.
      </p>
      <p>
        The actual blocking happens client side, the client hits an endpoint that tells it if its version is blocked.
      </p>
      {isAdding ? (
        <AdminDashboardForm onSubmit={add}>
          <AdminSelect label="Platform" name="platform" options={PLATFORMS} />
          <AdminSelect label="Modifier" name="modifier" options={VERSION_MODIFIERS} />
          <AdminField label="Version" name="version" placeholder="3.0.0" required />
          <AdminField label="Reason" name="reason" required />
        </AdminDashboardForm>
      ) : (
        <LinkButton onClick={() => setIsAdding(true)}>Add new app version rule</LinkButton>
      )}
      <AdminTable
        rows={rules}
        getKey={({ id }) => id}
        columns={{
          Platform: ({ platform }) => platform,
          Modifier: ({ modifier }) => modifier,
          Version: ({ version }) => version,
          Reason: ({ reason }) => reason,
          'Added By': ({ addedBy }) => addedBy,
          'Added At': ({ addedAt }) => <AdminDashboardTimestamp timestamp={addedAt} />,
          Action: ({ id }) => <ActionButton title="Remove rule" action={() => remove(id)} />,
        }}
      />
      <RequestStatus loading={loading} error={error} />
    </>
  );
}
