import { uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { getPlacings } from '#common/elements/elementActionKinds.ts';
import type { ElementUpdate, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { MINIMUM_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Shape } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import type { ActionContext } from '../socket/actionHandler.ts';

const isBefore = (a: Shape, b: Shape) => getX(a) < getX(b) || getY(a) < getY(b);

const takesRoom = ({ changes, expected }: ElementUpdate) =>
  isBefore(expected?.changes?.canvasOrigin, changes?.canvasOrigin);

function makeRoom({ elements, publish }: ActionContext, id: ElementId) {
  const board = elements.get(id);
  const [origin, corner] = [board?.content?.canvasOrigin, elements.getCanvasCorner(id)];
  if (!board || !corner || !isBefore(corner, origin)) return;

  const getLeast = (...values: number[]) => Math.max(MINIMUM_CANVAS_ORIGIN, Math.min(...values));
  const canvasOrigin = getPoint(getLeast(corner.x, getX(origin)), getLeast(corner.y, getY(origin)));
  elements.save({ ...board, content: { ...board.content, canvasOrigin } });
  publish([id], { type: ELEMENT_UPDATE, updates: [{ id, changes: { canvasOrigin } }], silent: true });
}

/**
 * Nothing is left before the beginning of a board. An undo takes back the room that its step had made, though others may
 * have put something there since; and what it puts back may have lain in room that is gone by now.
 */
export function keepContentInRoom(context: ActionContext, action: AppAction) {
  const edits = flattenBatch(action);
  const narrowed = edits.flatMap((edit) =>
    isAction<ElementUpdateAction>(edit, ELEMENT_UPDATE) ? edit.updates.filter(takesRoom).map(({ id }) => id) : [],
  );
  const returned = context.maker?.isReplay ? edits.flatMap(getPlacings) : [];
  const outside = returned.filter(
    ({ location }) =>
      isLocationOnCanvas(location) &&
      isBefore(location.position, context.elements.get(location.parentId)?.content?.canvasOrigin),
  );
  for (const id of uniq([...narrowed, ...outside.map(({ location }) => location.parentId)])) makeRoom(context, id);
}
