import { ACCESS_LOG_PAGE_SIZE, type AccessLogEntry, ADMIN_ACCESS_LOG_ROUTE } from '#common/api/adminApi.ts';
import { checkForHexRegExp } from '#common/validation/validators/valueValidators.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { http } from '../../utils/services/http/http.ts';
import { useAdminPages } from '../adminRequests.ts';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';
import { AdminElementLink } from '../element/AdminElementTable.tsx';

async function loadPage(loaded: AccessLogEntry[]) {
  const params = { before: loaded.at(-1)?.id };
  return (await http<{ entries: AccessLogEntry[] }>({ url: ADMIN_ACCESS_LOG_ROUTE, params })).data.entries;
}

export function AdminDashboardAccessLog() {
  const { items, hasMore, fetching, error, fetchMore } = useAdminPages(loadPage, ACCESS_LOG_PAGE_SIZE);

  return (
    <>
      <AdminDashboardHeader>
        <h1>Access log</h1>
      </AdminDashboardHeader>
      <p>Every time that staff have looked at a user's content, or opened a way to it.</p>
      <AdminTable
        rows={items}
        getKey={({ id }) => String(id)}
        columns={{
          Time: ({ time }) => <AdminDashboardTimestamp timestamp={time} />,
          'Staff member': ({ staffId }) => <AdminDashboardUserFetchLink userId={staffId} />,
          'Looked at': ({ targetId }) =>
            checkForHexRegExp.test(targetId) ? (
              <AdminDashboardUserFetchLink userId={targetId} />
            ) : (
              <AdminElementLink id={targetId} />
            ),
          Reason: ({ reason }) => <span className="free-text">{reason}</span>,
        }}
      />
      <RequestStatus loading={fetching} error={error} />
      {hasMore && !fetching && <LinkButton onClick={fetchMore}>Load more</LinkButton>}
    </>
  );
}
