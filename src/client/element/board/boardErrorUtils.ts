import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import type { AsyncResourceError } from '../../utils/services/http/asyncResource/asyncResourceTypes.ts';

type MaybeError = AsyncResourceError | null | undefined;

const LASTING_CODES = new Set<string | undefined>([
  BOARD_ERROR.PASSWORD_PROTECTED,
  BOARD_ERROR.DELETED,
  BOARD_ERROR.ACCESS_DENIED,
  BOARD_ERROR.NOT_FOUND,
]);

export const isLastingBoardFetchError = (error: MaybeError) => LASTING_CODES.has(error?.code);

/** Whether a later fetch can cure the error. */
export const isTransientBoardFetchError = (error: MaybeError) => !!error && !isLastingBoardFetchError(error);

export const isBoardAccessDeniedError = (error: MaybeError) => error?.code === BOARD_ERROR.ACCESS_DENIED;

export const isBoardGoneError = (error: MaybeError) =>
  error?.code === BOARD_ERROR.DELETED || error?.code === BOARD_ERROR.NOT_FOUND;

export const isBoardPasswordProtectedError = (error: MaybeError) => error?.code === BOARD_ERROR.PASSWORD_PROTECTED;
