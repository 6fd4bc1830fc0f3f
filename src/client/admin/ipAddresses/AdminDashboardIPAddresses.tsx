import { useState } from 'react';
import { findAddressProblem } from '#common/admin/ipAddressChecks.ts';
import { type AddressList, getAddressListRoute, type IPAddressRule } from '#common/api/adminApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { Tab } from '../../components/tabs/Tab.tsx';
import { Tabs } from '../../components/tabs/Tabs.tsx';
import { http } from '../../utils/services/http/http.ts';
import { useAdminData } from '../adminRequests.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardForm, AdminField, type FormValues } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';

const TEXTS = {
  banned: {
    add: 'Block an IP Address',
    label: 'IP Address to block',
    remove: 'Remove block',
    done: 'IP Address blocked',
  },
  allowed: {
    add: 'Allow an IP Address',
    label: 'IP Address to allow',
    remove: 'Remove IP',
    done: 'IP Address allowed',
  },
};

/** How long the form says that it worked before it closes. */
const SUCCESS_TIME = 2 * SECOND;

const fetchRules = async (list: AddressList) =>
  (await http<Record<`${AddressList}Addresses`, IPAddressRule[]>>({ url: getAddressListRoute(list) })).data[
    `${list}Addresses`
  ];

function AddressRules({ list }: { list: AddressList }) {
  const { data: rules = [], loading, error, reload } = useAdminData(fetchRules, list);
  const [isAdding, setIsAdding] = useState(false);
  const url = getAddressListRoute(list);
  const texts = TEXTS[list];

  async function add({ ip = '', reason }: FormValues) {
    const ipAddress = ip.trim();
    const problem = findAddressProblem(ipAddress);
    if (problem) throw new Error(problem);
    await http({ method: 'POST', url, data: { ipAddress, reason } });
    await reload();
    setTimeout(() => setIsAdding(false), SUCCESS_TIME);
  }

  const remove = (ip: string) => http({ method: 'DELETE', url, params: { ip } }).then(reload);

  return (
    <>
      {list === 'allowed' && (
        <p>
          Allowed IP addresses will override the blocked addresses.
          <br />
          This can be useful for companies that have many users behind a single IP address.
        </p>
      )}
      {isAdding ? (
        <AdminDashboardForm successMessage={texts.done} waitsForInput onSubmit={add}>
          <AdminField label={texts.label} name="ip" required autoFocus />
          <AdminField label="Reason" name="reason" required />
        </AdminDashboardForm>
      ) : (
        <LinkButton onClick={() => setIsAdding(true)}>{texts.add}</LinkButton>
      )}
      <AdminTable<IPAddressRule>
        rows={rules}
        getKey={({ ipAddress }) => ipAddress}
        columns={{
          'IP Address': ({ ipAddress }) => ipAddress,
          Reason: ({ reason }) => reason,
          'Added By': ({ addedBy }) => addedBy,
          'Added At': ({ addedAt }) => <AdminDashboardTimestamp timestamp={addedAt} />,
          ...(list === 'banned' && {
            'Expires At': ({ expiresAt }) => <AdminDashboardTimestamp timestamp={expiresAt} />,
          }),
          Action: ({ ipAddress }) => <ActionButton title={texts.remove} action={() => remove(ipAddress)} />,
        }}
      />
      <RequestStatus loading={loading} error={error} />
    </>
  );
}

const TABS = [
  <Tab key="blocked" tabId="blocked">
    Blocked IP Addresses
  </Tab>,
  <Tab key="allowed" tabId="allowed">
    Allowed IP Addresses
  </Tab>,
];

export const AdminDashboardIPAddresses = () => (
  <>
    <AdminDashboardHeader>
      <h1>IP addresses</h1>
    </AdminDashboardHeader>
    <Tabs tabs={TABS} initialActiveTab="blocked">
      {(tabId) => <AddressRules key={tabId} list={tabId === 'allowed' ? 'allowed' : 'banned'} />}
    </Tabs>
  </>
);
