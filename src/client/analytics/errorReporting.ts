import { pick } from 'es-toolkit';
import { PERMISSION_TOKENS_ROUTE } from '#common/api/permissionsApi.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { type LogOperation, logger } from '../logger/logger.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import { hasAnalyticsConsent } from './analyticsConsent.ts';
import { pageClients } from './pageClients.ts';

export const ROLLBAR_LEVELS = {
  CRITICAL: 'critical',
  ERROR: 'error',
  WARNING: 'warning',
  INFO: 'info',
  DEBUG: 'debug',
} as const;
export type ReportLevel = (typeof ROLLBAR_LEVELS)[keyof typeof ROLLBAR_LEVELS];

export type ErrorReportRequest = {
  errorMessage?: string;
  error?: unknown;
  /** Set it when the service's error details may repeat a secret, as they do for a form with a password. */
  sensitive?: boolean;
  /** Ids only, never what people wrote. */
  custom?: Record<string, unknown>;
  level?: ReportLevel;
  /** Lets the report name the signed-in user. */
  getState?: () => object;
};

/** What may be found on a caught value; the HTTP client's errors have `config` and `response`. */
type Failure = {
  code?: unknown;
  config?: { url?: string; method?: string };
  response?: {
    status?: number;
    statusText?: string;
    data?: { error?: { name?: string; code?: string; message?: string; details?: unknown; detail?: unknown } };
  };
};

const LOG_OPERATIONS: Record<ReportLevel, LogOperation> = {
  critical: 'error',
  error: 'error',
  warning: 'warn',
  info: 'info',
  debug: 'debug',
};

/** Whoever has a link's permission id has the link, so an address goes without it. */
const toReportedAddress = (url: string | undefined) => {
  const [path = ''] = url?.split(/[?#]/) ?? [];
  return path.includes(PERMISSION_TOKENS_ROUTE) ? PERMISSION_TOKENS_ROUTE : path || undefined;
};

// Fields are picked one by one because the request's headers, query and body hold tokens, passwords and note text.
function describeRequest({ config, response }: Failure, sensitive: boolean) {
  const refusal = response?.data?.error;
  return {
    apiUrl: toReportedAddress(config?.url),
    method: config?.method,
    status: response?.status,
    statusText: response?.statusText,
    errorName: refusal?.name,
    errorCode: refusal?.code,
    errorMessage: refusal?.message,
    errorDetails: sensitive ? undefined : (refusal?.details ?? refusal?.detail),
  };
}

/** A flat record of a caught value that is safe to log. */
export function processError({ error, sensitive = false, custom }: ErrorReportRequest): Record<string, unknown> {
  const failure: Failure = typeof error === 'object' && error !== null ? error : {};
  const isRequestFailure = Boolean(failure.config || failure.response);
  const isError = error instanceof Error;
  return withoutAbsentFields({
    code: failure.code,
    custom,
    ...(isError && { message: error.message, stack: error.stack }),
    ...(isRequestFailure && describeRequest(failure, sensitive)),
    ...(!isError && !isRequestFailure && !sensitive && { value: error }),
  });
}

const withoutAbsentFields = (record: object) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined));

/** The page client of the reporting service, where one is configured and the user has agreed. */
export const getRollbar = () =>
  getClientConfig().rollbar?.enabled && hasAnalyticsConsent() ? pageClients.Rollbar : undefined;

const IGNORED_MESSAGES = [
  'ResizeObserver loop limit exceeded',
  'ResizeObserver loop completed with undelivered notifications.',
  'EvalError: Possible side-effect in debug-evaluate',
];

/** The client is told its settings with every report, since it and the consent may both have come late. */
function getReporterSettings() {
  const { rollbar, serverType, appVersion } = getClientConfig();
  return {
    accessToken: rollbar?.clientKey,
    environment: serverType,
    codeVersion: appVersion,
    captureUncaught: true,
    captureUnhandledRejections: true,
    itemsPerMinute: 10,
    maxItems: 50,
    ignoredMessages: IGNORED_MESSAGES,
    captureIp: 'anonymize',
    captureUsername: false,
    captureEmail: false,
  };
}

function sendReport(level: ReportLevel, title: string, error: unknown, report: Record<string, unknown>) {
  const client = getRollbar();
  if (!client) return;
  // The caught value itself is never sent: that of a request holds its token and its body.
  const bare =
    error instanceof Error ? Object.assign(new Error(error.message), pick(error, ['name', 'stack'])) : undefined;
  client.configure(getReporterSettings());
  client[client[level] ? level : ROLLBAR_LEVELS.ERROR]?.(title, bare, report);
}

/** The one way to report a caught error. Without a reporting service, reports only go to the log. */
export function manuallyReportError(request: ErrorReportRequest) {
  const { errorMessage = 'Unexpected error', level = ROLLBAR_LEVELS.ERROR, getState } = request;
  const report = processError(request);
  const userId = getState && propIn<string>(['app', 'currentUser', '_id'], getState());
  if (userId) report.user_id = userId;
  logger[LOG_OPERATIONS[level]](errorMessage, report);
  sendReport(level, errorMessage, request.error, report);
}
