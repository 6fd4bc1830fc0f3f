/*
 * Lets staff list the reports about content, open one and record a verdict on it. A report is kept
 * as JSON, and its status is read from there even when the list is filtered. The verdict is parsed
 * first and then merged into the stored report, so that what it does not mention stays as it was.
 */
import { ADMIN_CONTENT_REPORTS_ROUTE } from '#common/api/adminApi.ts';
import {
  CONTENT_REPORT_CLASSIFICATIONS,
  CONTENT_REPORT_STATUS,
  type ContentReport,
  REPORTS_PAGE_SIZE,
} from '#common/api/contentReportsApi.ts';
import { readCount, readNumber, readText } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { number, oneOf, optional, record } from '../../parsers.ts';
import { staffRoute } from './staffRoute.ts';

type ReportRow = { record: string };

const parseReport = (row: ReportRow): ContentReport => JSON.parse(row.record);

/**
 * The status and the classification are required with each verdict, while the three scores may be
 * left out.
 */
const parseVerdict = record({
  status: oneOf(Object.values(CONTENT_REPORT_STATUS)),
  classification: oneOf(Object.values(CONTENT_REPORT_CLASSIFICATIONS)),
  rating: optional(number),
  contentScore: optional(number),
  creatorRating: optional(number),
});

function listReports({ db, query }: UserCall) {
  // The next page is asked for with the time of the last report seen as the upper limit. The
  // comparison is strict, so that report does not appear again.
  const rows = db.all<ReportRow>(
    `SELECT /* goes through all */ record FROM readable_content_reports
     WHERE (?1 IS NULL OR reported_at < ?1) AND (?2 IS NULL OR record ->> '$.status' = ?2)
     ORDER BY reported_at DESC LIMIT ?3`,
    readNumber(query, 'before') ?? null,
    readText(query, 'status') ?? null,
    readCount(query, 'limit') ?? REPORTS_PAGE_SIZE,
  );
  return { reports: rows.map(parseReport) };
}

function requireReport({ db, params }: UserCall) {
  const row = db.get<ReportRow>('SELECT record FROM content_reports WHERE id = ?', params.reportId ?? '');
  if (!row) throw notFound('There is no such report.');
  return parseReport(row);
}

function classifyReport(call: UserCall) {
  const stored = requireReport(call);
  const { status, classification, rating, contentScore, creatorRating } = parseVerdict(call.body);
  // A score that is left out keeps its stored value, and a score of 0 is saved, because the test
  // is for undefined. The two nested analyses are replaced as a whole, not merged.
  const analysis = {
    ...stored.analysis,
    ...(rating !== undefined && { rating }),
    ...(contentScore !== undefined && { contentAnalysis: { score: contentScore } }),
    ...(creatorRating !== undefined && { boardCreatorAnalysis: { rating: creatorRating } }),
  };
  const report: ContentReport = { ...stored, status, classification, analysis };
  // No status column has to follow, since the list filters by the status inside the record.
  call.db.run('UPDATE content_reports SET record = ? WHERE id = ?', JSON.stringify(report), report._id);
  return { report };
}

const REPORT_ROUTE = `${ADMIN_CONTENT_REPORTS_ROUTE}/:reportId`;

export const reportReviewRoutes: Route[] = [
  staffRoute('GET', ADMIN_CONTENT_REPORTS_ROUTE, listReports),
  staffRoute('GET', REPORT_ROUTE, (call) => ({ report: requireReport(call) })),
  staffRoute('PUT', REPORT_ROUTE, classifyReport),
];
