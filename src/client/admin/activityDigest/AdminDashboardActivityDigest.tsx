import { range } from 'es-toolkit';
import { useState } from 'react';
import {
  ADMIN_DIGEST_ROUTE,
  ADMIN_USERS_ROUTE,
  type AdminUser,
  type DigestAnswer,
  type DigestComputation,
} from '#common/api/adminApi.ts';
import { formatDate } from '#common/utils/formatDate.ts';
import { addDays, MINUTE } from '#common/utils/timeUtil.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { http } from '../../utils/services/http/http.ts';
import { useAdminData } from '../adminRequests.ts';
import { AdminDashboardForm, AdminSelect, type FormValues } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';
import { AdminElementLink } from '../element/AdminElementTable.tsx';
import './AdminDashboardActivityDigest.scss';

const DAY_OFFSETS = range(1, -7, -1);
const DAY_NAMES: Partial<Record<number, string>> = { 1: 'Tomorrow', 0: 'Today', [-1]: 'Yesterday' };
const MAIL_STYLE = '<style>body { margin: 0 1.5em; font: 14px/1.5 system-ui, sans-serif; }</style>';

const getDayName = (offset: number) => DAY_NAMES[offset] ?? formatDate(addDays(Date.now(), offset), 'dddd');

const fetchStaffMembers = async () =>
  (await http<{ users: AdminUser[] }>({ url: `${ADMIN_USERS_ROUTE}/staff` })).data.users;

async function fetchActivityDigest({ userId, dayOffset }: FormValues) {
  const params = { userId, dayOffset, sendHour: new Date().getHours() };
  return (await http<DigestAnswer>({ url: ADMIN_DIGEST_ROUTE, params, timeout: 2 * MINUTE })).data;
}

type ComputationProps = { title: string; computation: DigestComputation };

const Figures = ({ title, computation: { data } }: ComputationProps) => (
  <section>
    <h2>{title}</h2>
    <AdminDashboardSummaryTable
      entries={{ 'Board events input count:': data.inputCount, 'Board events used count:': data.usedCount }}
    />
  </section>
);

/** The mail holds what users wrote, so it never becomes markup of this page. */
const Mail = ({ title, computation }: ComputationProps) => (
  <section>
    <h2>{title}</h2>
    <iframe title={title} sandbox="" srcDoc={MAIL_STYLE + computation.template} />
  </section>
);

const DigestResults = ({ expected, cached, missingBoardEvents }: DigestAnswer) => (
  <div className="DigestResults">
    <Figures title="Expected data" computation={expected} />
    <Figures title="Cached data" computation={cached} />
    <section className="missing">
      <h2>Missing board events</h2>
      {missingBoardEvents.length === 0 ? (
        <p>None</p>
      ) : (
        <AdminTable
          rows={missingBoardEvents}
          getKey={({ elementId }) => elementId}
          columns={{
            Time: ({ time }) => <AdminDashboardTimestamp timestamp={time} />,
            Board: ({ boardId }) => <AdminElementLink id={boardId} />,
            Element: ({ elementId }) => <AdminElementLink id={elementId} />,
            Type: ({ elementType }) => elementType,
            By: ({ actorId }) => actorId && <AdminDashboardUserFetchLink userId={actorId} />,
          }}
        />
      )}
    </section>
    <Mail title="Expected email:" computation={expected} />
    <Mail title="Actual (using cache) email:" computation={cached} />
  </div>
);

export function AdminDashboardActivityDigest() {
  const { data: staffMembers, loading, error } = useAdminData(fetchStaffMembers);
  const [digest, setDigest] = useState<DigestAnswer>();

  async function load(values: FormValues) {
    setDigest(undefined);
    setDigest(await fetchActivityDigest(values));
  }

  return (
    <>
      <AdminDashboardHeader>
        <h1>Activity digest debugger</h1>
      </AdminDashboardHeader>
      <p>A digest covers the day before it is sent, here at the start of the present hour on the chosen day.</p>
      <RequestStatus loading={loading} error={error} />
      {staffMembers && (
        <AdminDashboardForm onSubmit={load}>
          <AdminSelect
            label="Staff member"
            name="userId"
            options={Object.fromEntries(staffMembers.map((user) => [user._id, getDisplayName(user)]))}
          />
          <AdminSelect
            label="Sent"
            name="dayOffset"
            defaultValue="0"
            options={new Map(DAY_OFFSETS.map((offset) => [String(offset), getDayName(offset)]))}
          />
        </AdminDashboardForm>
      )}
      {digest && <DigestResults {...digest} />}
    </>
  );
}
