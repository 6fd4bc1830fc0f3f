/*
 * Moves what lies on a board's canvas by one common shift, so that its corner is no longer
 * negative, and gives the board the default origin; a second entry point moves it back. Both work
 * out a rearrangement and hand it to one function, which writes it in a single transaction and
 * then tells the open windows. The origin_fixes table links the two: the fix stores the opposite
 * rearrangement there, and the undo reads that record and removes it.
 */
import { isEqual } from 'es-toolkit';
import { ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { DEFAULT_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { translate } from '#common/maths/geometry/point.ts';
import { badRequest } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { relayEntries } from '../elementChanges/audience.ts';
import { keepOnCanvas } from '../elementChanges/contentRoom.ts';
import { getOwnerId, saveEdited } from '../elementChanges/elementWrites.ts';
import { moveElement } from '../elementChanges/move.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { announce, withOwnersRights } from './elementRepairs.ts';

/** How far everything on a canvas moves, and the origin that the board gets. */
type Rearrangement = { shift: Point; canvasOrigin: Point };

function requireBoard({ elements, params }: UserCall) {
  const board = elements.get(params.elementId ?? '');
  if (!board || !isBoard(board) || isDeleted(board)) throw badRequest('There is no board with this id.');
  return board;
}

const getCanvasElements = ({ elements }: UserCall, board: StoredElement) =>
  elements.getChildren(board._id).filter(isElementOnCanvas);

function rearrange(call: UserCall, board: StoredElement, { shift, canvasOrigin }: Rearrangement, undo?: Rearrangement) {
  const { db, elements, publisher } = call;
  const id = board._id;
  const context = withOwnersRights(call, getOwnerId(elements, id) ?? '');

  function move(element: StoredElement) {
    const { position: former } = element.location ?? {};
    // Spreading the former position first keeps its other fields, while x and y come from the
    // shifted point. The shift applies to the result of keepOnCanvas, the same function that
    // bounds the corner from which the shift was worked out.
    const position = { ...former, ...translate(shift, keepOnCanvas(former)) };
    return moveElement(context, element._id, { parentId: id, section: 'CANVAS', position });
  }

  const relays = db.transaction(() => {
    // There is one record per board, so a later fix replaces the record of an earlier one. An undo
    // passes no record of its own, which deletes the row and makes a second undo fail.
    if (undo) db.run('INSERT OR REPLACE INTO origin_fixes (board_id, record) VALUES (?, ?)', id, JSON.stringify(undo));
    else db.run('DELETE FROM origin_fixes WHERE board_id = ?', id);
    saveEdited(context, { ...board, content: { ...board.content, canvasOrigin } });
    return getCanvasElements(call, board).map(move);
  });
  announce(call, ELEMENT_MOVE_MULTI, relayEntries('moves', relays));
  publisher.publish([id], { type: ELEMENT_UPDATE, updates: [{ id, changes: { canvasOrigin } }], silent: true });
  return {};
}

export function fixCanvasOrigin(call: UserCall) {
  const board = requireBoard(call);
  const corner = keepOnCanvas(call.elements.getCanvasCorner(board._id));
  // Only negative coordinates cause a shift: a corner at (-8, -3) gives (8, 3), and one at (5, -3)
  // gives (0, 3).
  const shift = { x: Math.max(0, -corner.x), y: Math.max(0, -corner.y) };
  const formerOrigin = board.content?.canvasOrigin ?? DEFAULT_CANVAS_ORIGIN;
  // A canvas without negative coordinates still passes if its origin differs from the default.
  // Refusing the rest also keeps an empty fix from replacing the stored undo record.
  if (shift.x === 0 && shift.y === 0 && isEqual(formerOrigin, DEFAULT_CANVAS_ORIGIN))
    throw badRequest('The origin of this canvas needs no fix.');

  const undo = { shift: { x: -shift.x, y: -shift.y }, canvasOrigin: formerOrigin };
  return rearrange(call, board, { shift, canvasOrigin: DEFAULT_CANVAS_ORIGIN }, undo);
}

/** Shifts back what is on the canvas now, so that what was arranged since the fix stays together. */
export function undoCanvasOriginFix(call: UserCall) {
  const board = requireBoard(call);
  const fix = call.db.get<{ record: string }>('SELECT record FROM origin_fixes WHERE board_id = ?', board._id);
  if (!fix) throw badRequest('There is no fix to undo on this board.');
  return rearrange(call, board, JSON.parse(fix.record));
}
