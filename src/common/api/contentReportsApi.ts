import type { ElementId } from '../elements/elementModel.ts';

export const CONTENT_REPORTS_ROUTE = 'content-reports';

export const CONTENT_REPORT_SOURCE = { USER: 'USER', DETECTION: 'DETECTION', BOARD_INVITE: 'BOARD_INVITE' } as const;
export const CONTENT_REPORT_CATEGORIES = { SPAM: 'SPAM', PHISHING: 'PHISHING', OTHER: 'OTHER' } as const;
export const CONTENT_REPORT_STATUS = { OPEN: 'OPEN', CLOSED: 'CLOSED', CONFIRMED: 'CONFIRMED' } as const;
export const CONTENT_REPORT_CLASSIFICATIONS = {
  OKAY: 'OKAY',
  SPAM: 'SPAM',
  PHISHING: 'PHISHING',
  PORN: 'PORN',
  ILLEGAL: 'ILLEGAL',
  INAPPROPRIATE: 'INAPPROPRIATE',
} as const;
export const REPORTS_PAGE_SIZE = 20;
export const MAX_REPORT_DETAILS_LENGTH = 2000;

export type ContentReportRequest = {
  boardId: ElementId;
  /** The link through which the reporter came. */
  permissionId?: string;
  contactUser?: boolean;
  email?: string;
  reason: keyof typeof CONTENT_REPORT_CATEGORIES;
  otherDetails?: string;
  source: keyof typeof CONTENT_REPORT_SOURCE;
};

export type ContentReport = ContentReportRequest & {
  _id: string;
  status: keyof typeof CONTENT_REPORT_STATUS;
  classification?: keyof typeof CONTENT_REPORT_CLASSIFICATIONS;
  analysis?: { rating?: number; contentAnalysis?: { score: number }; boardCreatorAnalysis?: { rating: number } };
  /** The time of the report. No two reports share one, so staff can page by it. */
  reportTimestamp: number;
  /** The user who reported. Absent for a guest. */
  reporterId?: string;
};
