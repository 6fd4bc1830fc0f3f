import { FORM_ERROR } from 'final-form';
import { propIn } from '#common/utils/immutableHelper.ts';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { manuallyReportError, processError } from '../../analytics/errorReporting.ts';
import { logger } from '../../logger/logger.ts';
import {
  describeFailure,
  getErrorMessage,
  getResponseStatusCode,
  isNetworkError,
  SERVICE_ERROR_PATH,
} from '../../utils/errorUtil.ts';

/** The error of a form as a whole. */
export type PrimaryError = { message?: string; isNetworkError?: boolean; status?: number; code?: string };

type Refusal = {
  code?: string;
  message?: string;
  details?: Record<string, FieldError>;
  inner?: { showPrimaryError?: boolean };
};

type HandlerOptions = {
  form: string;
  reportError?: boolean;
  /** Set it for a form with a password. */
  sensitive?: boolean;
};

const UNKNOWN_ERROR_MESSAGE = 'An unknown error occurred. Please try again or contact support.';
const REFUSAL_MESSAGE = 'Something went wrong, please try again';

export const formSubmissionExceptionHandler =
  ({ form, reportError = true, sensitive }: HandlerOptions) =>
  (error: unknown): Record<string, FieldError | PrimaryError> => {
    const errorMessage = `${form} submission error`;
    const status = getResponseStatusCode(error);
    const { code, message, details, inner } = propIn<Refusal>(SERVICE_ERROR_PATH, error) ?? {};

    // The error itself is never logged: it holds the request, and with it the token and all that was typed.
    logger.error(
      errorMessage,
      sensitive ? { code, status, message: message ?? getErrorMessage(error) } : processError({ error }),
    );

    if (status === undefined) {
      return {
        [FORM_ERROR]: {
          message: describeFailure(error, getErrorMessage(error) || UNKNOWN_ERROR_MESSAGE),
          isNetworkError: isNetworkError(error),
        },
      };
    }

    const primary = {
      [FORM_ERROR]: { message: message || REFUSAL_MESSAGE, isNetworkError: isNetworkError(error), status, code },
    };
    if (code !== 'INVALID') {
      if (reportError) manuallyReportError({ errorMessage, error, sensitive });
      return primary;
    }
    // Details that name no field get the primary error: a record without errors would count as a success.
    const namesFields = !!details && Object.keys(details).length > 0;
    return { ...details, ...((inner?.showPrimaryError || !namesFields) && primary) };
  };
