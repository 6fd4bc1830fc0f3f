import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { AppError } from '#common/error/AppError.ts';
import { ACCESS_BITS } from '#common/permissions/permissionConstants.ts';
import { isEditorByName } from '#common/permissions/permissionResolver.ts';
import { forbidden } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { BOARD_REFUSALS } from '../boards/boardRefusals.ts';
import { isDeleted, parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { requirePermission, requireReadRight } from '../permissions/rights.ts';

/** The board that a route names, for a caller who holds the bits on it. */
export function requireBoard({ elements, holder, params }: UserCall, bits: number = ACCESS_BITS.PERMISSIONS) {
  const board = elements.get(params.boardId ?? '');
  if (!board || !isBoard(board)) throw new AppError(BOARD_REFUSALS.notFound);
  requirePermission(elements, holder, board._id, bits);
  requireReadRight(elements, holder, board._id);
  if (isDeleted(board)) throw new AppError(BOARD_REFUSALS.deleted);
  return board;
}

/** A root board holds everything that its owner has, so nobody else is let in. */
export function requireShareableBoard(call: UserCall, bits?: number) {
  const board = requireBoard(call, bits);
  if (isRootBoardElement(board)) throw forbidden('This board cannot be shared.');
  return board;
}

/** For what decides who else may open the board, or tells who has. */
export function requireManagedBoard(call: UserCall) {
  const board = requireShareableBoard(call);
  if (isEditorByName(call.elements.get, board._id, call.user._id)) return board;
  throw forbidden('Only the owner and people added as editors can do that.');
}

/** The boards inside a board at any depth, without those in a trash. */
export const getInnerBoards = (elements: ElementStore, boardId: string): StoredElement[] =>
  elements
    .getLeadingRowsOnBoard(boardId)
    .filter(({ elementType }) => isBoard(elementType))
    .flatMap((row) => [parseElement(row), ...getInnerBoards(elements, row.id)]);
