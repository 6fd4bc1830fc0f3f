import { useState } from 'react';
import { CONTENT_REPORT_CLASSIFICATIONS, type ContentReport } from '#common/api/contentReportsApi.ts';
import { convertSuspicionRatingIntoText } from '#common/contentReports/contentReportUtils.ts';
import { Link } from '../../routing/Link.tsx';
import { buildBoardUrl } from '../../routing/routePaths.ts';
import { getAdminElementPath, getAdminPath } from '../adminPaths.ts';
import { AdminDashboardForm, AdminSelect } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';
import { classifyReport } from './contentReportsService.ts';

export function ContentReportEntry({ loadedReport }: { loadedReport: ContentReport }) {
  const [report, setReport] = useState(loadedReport);
  const { _id, boardId, permissionId, reporterId, analysis } = report;

  return (
    <article className="card">
      <AdminDashboardSummaryTable
        entries={{
          Reported: (
            <Link to={getAdminPath('content-reports', _id)}>
              <AdminDashboardTimestamp timestamp={report.reportTimestamp} />
            </Link>
          ),
          Status: report.status,
          Board: <Link to={buildBoardUrl({ boardId, permissionId })}>{boardId}</Link>,
          Graph: <Link to={getAdminElementPath(boardId)}>Inspect the board</Link>,
          Reason: report.reason,
          Details: report.otherDetails,
          Source: report.source,
          Reporter: reporterId ? <AdminDashboardUserFetchLink userId={reporterId} /> : 'A guest',
          Contact: report.contactUser && report.email,
          Suspicion: analysis?.rating !== undefined && convertSuspicionRatingIntoText(analysis.rating),
        }}
      />
      <AdminDashboardForm
        submitLabel="Classify"
        successMessage="saved"
        onSubmit={({ classification }) => classifyReport(report, classification).then(setReport)}
      >
        <AdminSelect
          label="Classification"
          name="classification"
          options={Object.values(CONTENT_REPORT_CLASSIFICATIONS)}
          defaultValue={loadedReport.classification}
        />
      </AdminDashboardForm>
    </article>
  );
}
