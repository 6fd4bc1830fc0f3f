import { AppError } from '#common/error/AppError.ts';
import { RESPONSE_ERROR } from '#common/error/errorConstants.ts';
import { LIMIT_EXCEEDED_ERROR } from '#common/export/exportConstants.ts';

const MAX_EXPORTED_ELEMENTS = 1000;

export function requireWithinLimit(elementCount: number) {
  if (elementCount <= MAX_EXPORTED_ELEMENTS) return;
  const message = `At most ${MAX_EXPORTED_ELEMENTS} cards can be exported at once.`;
  throw new AppError({ name: LIMIT_EXCEEDED_ERROR, code: RESPONSE_ERROR.BAD_REQUEST, message });
}

/** A refusal whose text the export button shows. */
export const cannotExport = (message: string) =>
  new AppError({ code: RESPONSE_ERROR.BAD_REQUEST, message, displayMessage: message });
