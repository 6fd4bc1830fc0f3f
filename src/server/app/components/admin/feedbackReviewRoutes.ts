/*
 * Lets staff page through the reports about AI feedback and set the status of one. A report is
 * stored as JSON, with its status and time of change repeated in columns. The list filters and
 * sorts by the columns but returns the JSON, so a change has to write both.
 */
import type { AiFeedbackReport } from '#common/ai/aiModerationConstants.ts';
import { ADMIN_FEEDBACK_ROUTE, FEEDBACK_PAGE_SIZE, ModerationReportStatusCodes } from '#common/api/adminApi.ts';
import { readCount, readText } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { oneOf } from '../../parsers.ts';
import { staffRoute } from './staffRoute.ts';

type ReportRow = { record: string };

const parseReport = (row: ReportRow): AiFeedbackReport => JSON.parse(row.record);

function listReports({ db, query }: UserCall) {
  // Without a status the first condition holds for every row. The id breaks ties between equal
  // times, so that the pages have a definite order.
  const rows = db.all<ReportRow>(
    `SELECT /* goes through all */ record FROM readable_ai_feedback_reports WHERE ?1 IS NULL OR status = ?1
     ORDER BY updated_at DESC, id DESC LIMIT ?2 OFFSET ?3`,
    readText(query, 'status') ?? null,
    readCount(query, 'limit') ?? FEEDBACK_PAGE_SIZE,
    readCount(query, 'offset') ?? 0,
  );
  return { feedbackReports: rows.map(parseReport) };
}

function setStatus({ db, params, body }: UserCall) {
  const status = oneOf(Object.values(ModerationReportStatusCodes))(body.status);
  const row = db.get<ReportRow>('SELECT record FROM ai_feedback_reports WHERE id = ?', params.reportId ?? '');
  if (!row) throw notFound('There is no such report.');

  // The new time moves the report to the front of the list, which is sorted by the latest change.
  const feedbackReport = { ...parseReport(row), status, updatedAt: Date.now() };
  db.run(
    'UPDATE ai_feedback_reports SET status = ?, updated_at = ?, record = ? WHERE id = ?',
    ...[status, feedbackReport.updatedAt, JSON.stringify(feedbackReport), feedbackReport._id],
  );
  return { feedbackReport };
}

export const feedbackReviewRoutes: Route[] = [
  staffRoute('GET', ADMIN_FEEDBACK_ROUTE, listReports),
  staffRoute('PUT', `${ADMIN_FEEDBACK_ROUTE}/:reportId`, setStatus),
];
