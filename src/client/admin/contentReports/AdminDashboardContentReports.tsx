import { useState } from 'react';
import { CONTENT_REPORT_STATUS, type ContentReport, REPORTS_PAGE_SIZE } from '#common/api/contentReportsApi.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { push } from '../../routing/routingActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { getAdminPath } from '../adminPaths.ts';
import { useAdminPages } from '../adminRequests.ts';
import { AdminSelect } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { ContentReportEntry } from './ContentReportEntry.tsx';
import { fetchReport, fetchReports } from './contentReportsService.ts';

const FILTERS = { any: 'All', OPEN: 'Open', CLOSED: 'Closed', CONFIRMED: 'Confirmed' };

const loadPage = async (loaded: ContentReport[], reportId?: string, status?: string) =>
  reportId ? [await fetchReport(reportId)] : fetchReports(status, loaded.at(-1)?.reportTimestamp);

export function AdminDashboardContentReports({ params: { reportId } }: RouteViewProps) {
  const dispatch = useAppDispatch();
  const [filter, setFilter] = useState<string>(CONTENT_REPORT_STATUS.OPEN);
  const status = filter === 'any' ? undefined : filter;

  const {
    items: reports,
    hasMore,
    fetching,
    error,
    fetchMore,
  } = useAdminPages(loadPage, REPORTS_PAGE_SIZE, reportId, status);

  function chooseFilter(value: string) {
    if (reportId) dispatch(push(getAdminPath('content-reports')));
    setFilter(value);
  }

  return (
    <>
      <AdminDashboardHeader>
        <h1>Content reports</h1>
        <AdminSelect
          label="Status:"
          options={reportId ? { '-': '-', ...FILTERS } : FILTERS}
          value={reportId ? '-' : filter}
          onChange={(event) => chooseFilter(event.target.value)}
        />
      </AdminDashboardHeader>
      {reports.length === 0 && !fetching && !error && (
        <p>
          No {reportId ? '-' : filter} reports.{' '}
          {status && <LinkButton onClick={() => chooseFilter('any')}>Show all reports</LinkButton>}
        </p>
      )}
      {reports.map((report) => (
        <ContentReportEntry key={report._id} loadedReport={report} />
      ))}
      <RequestStatus loading={fetching} error={error} />
      {hasMore && !fetching && <LinkButton onClick={fetchMore}>Fetch more reports</LinkButton>}
    </>
  );
}
