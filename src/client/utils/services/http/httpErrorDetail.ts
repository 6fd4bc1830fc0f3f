/*
 * Reads the service's own account of a failure out of an error of unknown shape, by paths under
 * one shared prefix. `getHttpError` goes from the most specific text to the most general and ends
 * with `String(error)`.
 */
import { propIn } from '#common/utils/immutableHelper.ts';
import { getErrorMessage, getErrorMessageFromResponse, SERVICE_ERROR_PATH } from '../../errorUtil.ts';

export const getHttpErrorDetail = propIn<string>([...SERVICE_ERROR_PATH, 'detail']);
export const getHttpErrorCode = propIn<string>([...SERVICE_ERROR_PATH, 'code']);
export const getHttpErrorInner = propIn<{ displayMessage?: string; showPrimaryError?: boolean }>([
  ...SERVICE_ERROR_PATH,
  'inner',
]);

/** The most telling text of a failed request. */
export const getHttpError = (error: unknown): string =>
  getHttpErrorDetail(error) || getErrorMessageFromResponse(error) || getErrorMessage(error) || String(error);
