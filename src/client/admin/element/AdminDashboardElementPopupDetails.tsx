import type { AdminElement } from '#common/api/adminApi.ts';
import { formatDate } from '#common/utils/formatDate.ts';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';

const Deed = ({ label, userId, time }: { label: string; userId?: string; time?: number }) => (
  <div>
    <dt>{label}:</dt>
    <dd>
      {userId && <AdminDashboardUserFetchLink userId={userId} />}
      {time ? formatDate(time, 'd mmm yyyy - h:MMtt') : '-'}
    </dd>
  </div>
);

/** What staff ask of an element in a list before they open its page. */
export const AdminDashboardElementPopupDetails = ({ element: { elementType, meta } }: { element: AdminElement }) => (
  <dl className="AdminDashboardElementPopupDetails">
    <div>
      <dt>Type:</dt>
      <dd>{elementType}</dd>
    </div>
    <hr />
    <Deed label="Creator" userId={meta?.creator} time={meta?.createdTime} />
    <div>
      <dt>Platform:</dt>
      <dd>{meta?.platform ?? '-'}</dd>
    </div>
    <hr />
    <Deed label="Modifier" userId={meta?.modifiedBy} time={meta?.modifiedTime} />
  </dl>
);
