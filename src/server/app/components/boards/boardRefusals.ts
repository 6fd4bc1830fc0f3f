import type { ElementId } from '#common/elements/elementModel.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { isPasswordRequired } from '#common/permissions/permissionResolver.ts';
import { isDeleted } from '../elementStore/elementRows.ts';
import type { Reader } from '../permissions/rights.ts';

/** The client takes these four for lasting, and any other code for passing trouble. */
export const BOARD_REFUSALS = {
  notFound: { status: 404, code: BOARD_ERROR.NOT_FOUND, message: 'This board does not exist.' },
  deleted: { status: 410, code: BOARD_ERROR.DELETED, message: 'This board has been deleted.' },
  denied: { status: 403, code: BOARD_ERROR.ACCESS_DENIED, message: "You don't have access to this board." },
  locked: { status: 403, code: BOARD_ERROR.PASSWORD_PROTECTED, message: 'This board is protected by a password.' },
} as const;

export function findBoardRefusal({ lookup, canRead, holder }: Reader, boardId: ElementId) {
  const board = lookup(boardId);
  if (!board) return BOARD_REFUSALS.notFound;
  if (!canRead(boardId))
    return isPasswordRequired(lookup, boardId, holder) ? BOARD_REFUSALS.locked : BOARD_REFUSALS.denied;
  return isDeleted(board) ? BOARD_REFUSALS.deleted : undefined;
}
