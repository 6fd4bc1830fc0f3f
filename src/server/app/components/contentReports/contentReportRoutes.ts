import {
  CONTENT_REPORT_CATEGORIES,
  CONTENT_REPORT_SOURCE,
  CONTENT_REPORTS_ROUTE,
  type ContentReport,
  type ContentReportRequest,
  MAX_REPORT_DETAILS_LENGTH,
} from '#common/api/contentReportsApi.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { EMAIL_REGEX } from '#common/validation/validationConstants.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { badRequest, notFound } from '../../http/refusals.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { flag, oneOf, optional, record, text, textUpTo } from '../../parsers.ts';
import { createObjectId } from '../ids/idSource.ts';

const MAX_FIELD_LENGTH = 254;

const parseReport = record<ContentReportRequest>({
  boardId: text,
  permissionId: optional(textUpTo(MAX_FIELD_LENGTH)),
  contactUser: optional(flag),
  email: optional(textUpTo(MAX_FIELD_LENGTH)),
  reason: oneOf(Object.values(CONTENT_REPORT_CATEGORIES)),
  otherDetails: optional(textUpTo(MAX_REPORT_DETAILS_LENGTH)),
  source: oneOf(Object.values(CONTENT_REPORT_SOURCE)),
});

function addReport({ db, elements, reportLimit, origin, body, user }: GuestCall) {
  reportLimit.requireTurn(getNetwork(origin.ip));
  const request = parseReport(body);
  if (!isBoard(elements.get(request.boardId))) throw notFound('This board does not exist.');
  if (request.email && !EMAIL_REGEX.test(request.email)) throw badRequest('This is not a valid email address.');

  const latest = db.get<{ time: number | null }>('SELECT MAX(reported_at) AS time FROM content_reports')?.time ?? 0;
  const report: ContentReport = {
    ...request,
    _id: createObjectId(),
    status: 'OPEN',
    reportTimestamp: Math.max(Date.now(), latest + 1),
    reporterId: user?._id,
  };
  db.run(
    'INSERT INTO content_reports (id, reported_at, record) VALUES (?, ?, ?)',
    ...[report._id, report.reportTimestamp, JSON.stringify(report)],
  );
  return {};
}

export const contentReportRoutes: Route[] = [
  { method: 'POST', path: CONTENT_REPORTS_ROUTE, access: 'guest', handle: addReport },
];
