import { useState } from 'react';
import { AI_FEEDBACK_OPTIONS, type AiFeedbackReport } from '#common/ai/aiModerationConstants.ts';
import { ADMIN_FEEDBACK_ROUTE, FEEDBACK_PAGE_SIZE, ModerationReportStatusCodes } from '#common/api/adminApi.ts';
import { formatDate } from '#common/utils/formatDate.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { http } from '../../utils/services/http/http.ts';
import { useAdminPages } from '../adminRequests.ts';
import { AdminDashboardForm, AdminSelect } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardModal } from '../components/AdminDashboardModal.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';

const FILTERS = { '': 'All', Open: 'Open', Resolved: 'Resolved' };

async function fetchReports({ length: offset }: AiFeedbackReport[], status: string) {
  const params = { offset, limit: FEEDBACK_PAGE_SIZE, status: status || undefined };
  const answer = await http<{ feedbackReports: AiFeedbackReport[] }>({
    url: ADMIN_FEEDBACK_ROUTE,
    params,
    timeout: 30 * SECOND,
  });
  return answer.data.feedbackReports;
}

const describeCategories = ({ feedbackCategories }: AiFeedbackReport) =>
  feedbackCategories
    .flatMap((category) => AI_FEEDBACK_OPTIONS.find(({ id }) => id === category)?.friendlyTitle ?? [])
    .join(', ');

const ReportForm = ({ report, onSaveComplete }: { report: AiFeedbackReport; onSaveComplete: () => void }) => (
  <>
    <h1>{report.title || 'Feedback report'}</h1>
    <AdminDashboardSummaryTable
      entries={{
        User: report.userId && <AdminDashboardUserFetchLink userId={report.userId} />,
        Feedback: describeCategories(report),
        Comment: report.text,
        Conversation: <code>{report.conversationId}</code>,
        'Debug information': report.debugInfo && <pre>{JSON.stringify(report.debugInfo, null, 2)}</pre>,
      }}
    />
    <AdminDashboardForm
      submitLabel="Save"
      onSubmit={(data) =>
        http({ method: 'PUT', url: `${ADMIN_FEEDBACK_ROUTE}/${report._id}`, data }).then(onSaveComplete)
      }
    >
      <AdminSelect
        label="Status"
        name="status"
        options={Object.values(ModerationReportStatusCodes)}
        defaultValue={report.status}
      />
    </AdminDashboardForm>
  </>
);

export function AdminAiModerationReports() {
  const [status, setStatus] = useState<string>(ModerationReportStatusCodes.OPEN);
  const [chosen, setChosen] = useState<AiFeedbackReport>();
  const {
    items: reports,
    hasMore,
    fetching,
    error,
    fetchMore,
    reload,
  } = useAdminPages(fetchReports, FEEDBACK_PAGE_SIZE, status);

  function handleSaveComplete() {
    setChosen(undefined);
    void reload();
  }

  return (
    <>
      <AdminDashboardHeader>
        <h1>AI Feedback reports</h1>
        <AdminSelect
          label="Status:"
          options={FILTERS}
          value={status}
          onChange={(event) => setStatus(event.target.value)}
        />
      </AdminDashboardHeader>
      <AdminTable
        rows={reports}
        getKey={({ _id }) => _id}
        columns={{
          Date: ({ updatedAt }) => formatDate(updatedAt, 'd mmm yyyy'),
          Title: ({ title }) => <span className="free-text">{title}</span>,
          'User Name': ({ userId }) => userId && <AdminDashboardUserFetchLink userId={userId} />,
          Feedback: describeCategories,
          Status: (report) => report.status,
          View: (report) => <LinkButton onClick={() => setChosen(report)}>Edit</LinkButton>,
        }}
      />
      {reports.length === 0 && !fetching && !error && (
        <p>
          No {status} reports to display.{' '}
          {status && <LinkButton onClick={() => setStatus('')}>Show all reports</LinkButton>}
        </p>
      )}
      <RequestStatus loading={fetching} error={error} />
      {hasMore && !fetching && <LinkButton onClick={fetchMore}>Fetch more feedback reports</LinkButton>}
      {chosen && (
        <AdminDashboardModal closeModal={() => setChosen(undefined)}>
          <ReportForm report={chosen} onSaveComplete={handleSaveComplete} />
        </AdminDashboardModal>
      )}
    </>
  );
}
