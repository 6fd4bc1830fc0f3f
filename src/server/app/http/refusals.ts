import { AppError, isAppError } from '#common/error/AppError.ts';
import { BOARD_ERROR, ELEMENT_ERROR, RESPONSE_ERROR } from '#common/error/errorConstants.ts';
import { CLOCKS_APART, FOREIGN_ID, INSUFFICIENT_STORAGE } from '#common/utils/socket/socketConstants.ts';
import { isWriteFailure } from '../../database/database.ts';
import { isDiskFull, logFailure } from '../backgroundWork.ts';

export const badRequest = (message: string, status = 400) =>
  new AppError({ status, code: RESPONSE_ERROR.BAD_REQUEST, message });

export const credentialsRequired = (message = 'Please log in to continue.') =>
  new AppError({ status: 401, code: 'credentials_required', message });

export const forbidden = (message = "You don't have permission to do that.") =>
  new AppError({ status: 403, code: RESPONSE_ERROR.FORBIDDEN, message });

export const notFound = (message = 'There is nothing at this address.') =>
  new AppError({ status: 404, code: 'NOT_FOUND', message });

export const noSuchUser = () =>
  new AppError({ status: 404, code: 'USER_NOT_FOUND', message: 'There is no such user.' });

/** What was made under a clock that is far ahead of this one. It can be sent again when the two agree. */
export const clocksApart = () =>
  new AppError({ status: INSUFFICIENT_STORAGE, code: CLOCKS_APART, message: 'That was made in the future.' });

/** For a file that can be sent again when there is room. */
export const noRoomForFiles = () =>
  new AppError({
    status: INSUFFICIENT_STORAGE,
    code: BOARD_ERROR.GENERIC_ERROR,
    message: 'Quorvine has no room for more files at the moment.',
  });

/** Whether the same can be stored when there is room again. */
export const isLackOfRoom = (error: unknown) =>
  isDiskFull(error) || (isAppError(error) && error.status === INSUFFICIENT_STORAGE);

/** The window can send it again under another id. */
export const foreignId = () =>
  new AppError({ status: 403, code: FOREIGN_ID, message: 'Somebody else makes ids like this one.' });

/** Says that the stored text or table is not the one that a difference was made to. */
export const refuseDifference = (message: string, code?: string) =>
  new AppError({ status: 409, name: ELEMENT_ERROR.DIFF_UPDATE_ERROR, code, message });

export const tooManyRequests = (message: string) =>
  new AppError({ status: 429, code: BOARD_ERROR.GENERIC_ERROR, message, displayMessage: message });

function toAppError(error: unknown) {
  if (isAppError(error)) return error;

  // The HTTP server's own refusals: a body that is no JSON, or too large.
  const { statusCode = 500 } = error as { statusCode?: number };
  if (statusCode < 500) return badRequest('The request could not be read.', statusCode);

  logFailure('A request failed', error);
  if (isDiskFull(error) || isWriteFailure(error))
    return new AppError({
      status: INSUFFICIENT_STORAGE,
      code: BOARD_ERROR.GENERIC_ERROR,
      message: 'Quorvine cannot write to its disk, which may be full.',
    });
  return new AppError({ status: 500, code: BOARD_ERROR.GENERIC_ERROR, message: 'Something went wrong.' });
}

export function toErrorAnswer(thrown: unknown) {
  const { status, name, code, message, details, inner } = toAppError(thrown);
  const { displayMessage, showPrimaryError } = inner;
  const error = { name, code, message, detail: message, details, inner: { displayMessage, showPrimaryError } };
  return { status, body: { error } };
}
