import { ADMIN_CONTENT_REPORTS_ROUTE as url } from '#common/api/adminApi.ts';
import {
  CONTENT_REPORT_CLASSIFICATIONS,
  CONTENT_REPORT_STATUS,
  type ContentReport,
  REPORTS_PAGE_SIZE,
} from '#common/api/contentReportsApi.ts';
import { http } from '../../utils/services/http/http.ts';

type ReportAnswer = { report: ContentReport };

export const fetchReports = async (status?: string, before?: number) =>
  (await http<{ reports: ContentReport[] }>({ url, params: { limit: REPORTS_PAGE_SIZE, status, before } })).data
    .reports;

export const fetchReport = async (id: string) =>
  (await http<ReportAnswer>({ url: `${url}/${encodeURIComponent(id)}` })).data.report;

export async function classifyReport({ _id, source, analysis }: ContentReport, classification?: string) {
  const isOkay = classification === CONTENT_REPORT_CLASSIFICATIONS.OKAY;
  const data = {
    status: isOkay ? CONTENT_REPORT_STATUS.CLOSED : CONTENT_REPORT_STATUS.CONFIRMED,
    classification,
    source,
    rating: analysis?.rating,
    contentScore: analysis?.contentAnalysis?.score,
    creatorRating: analysis?.boardCreatorAnalysis?.rating,
  };
  return (await http<ReportAnswer>({ method: 'PUT', url: `${url}/${_id}`, data })).data.report;
}
