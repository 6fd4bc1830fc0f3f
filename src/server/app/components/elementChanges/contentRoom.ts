import { pick, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { getPlacings } from '#common/elements/elementActionKinds.ts';
import type { ElementUpdate, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  MAXIMUM_CANVAS_ORIGIN,
  MAXIMUM_POSITION_VALUE,
  MINIMUM_CANVAS_ORIGIN,
} from '#common/elements/utils/elementPositionUtils.ts';
import { clamp } from '#common/maths/clamp.ts';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Shape } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, equals, getPoint } from '#common/maths/geometry/point.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { getPermission } from '../permissions/rights.ts';
import type { ActionContext } from '../socket/actionHandler.ts';

const keepBelow = (end: number) => (point: Shape) => {
  const keep = clamp(MINIMUM_CANVAS_ORIGIN, end);
  return getPoint(keep(getX(point)), keep(getY(point)));
};

const keepOrigin = keepBelow(MAXIMUM_CANVAS_ORIGIN);
export const keepOnCanvas = keepBelow(MAXIMUM_POSITION_VALUE);

// Each window goes where a board begins, and grows its canvas for whatever lies on it. So both stay within the limits of a
// canvas. The next two functions answer the same record when it does.

export function withOriginInBounds(content: ElementContent): ElementContent {
  const { canvasOrigin } = content;
  const kept = keepOrigin(canvasOrigin);
  return !canvasOrigin || equals(kept, asPoint(canvasOrigin)) ? content : { ...content, canvasOrigin: kept };
}

export function withPlaceInBounds(location: ElementLocation): ElementLocation {
  const { position = {} } = location;
  const kept = keepOnCanvas(position);
  if (!isLocationOnCanvas(location) || equals(kept, asPoint(position))) return location;
  return { ...location, position: { ...position, ...kept } };
}

const isBefore = (a: Shape, b: Shape) => getX(a) < getX(b) || getY(a) < getY(b);

const takesRoom = ({ changes, expected }: ElementUpdate) =>
  isBefore(expected?.changes?.canvasOrigin, changes?.canvasOrigin);

/** The window that has sent a board's beginning from beyond the limits still has it there. */
function correctSender({ announce }: ActionContext, sent: readonly ElementUpdate[]) {
  const updates = sent.flatMap(({ id, changes }) => {
    const kept = changes && withOriginInBounds(changes);
    return kept === changes ? [] : { id, changes: pick(kept, ['canvasOrigin']) };
  });
  const correction = { type: ELEMENT_UPDATE, updates, silent: true, timestamp: Date.now() };
  if (updates.length > 0) announce(({ isSender }) => (isSender ? correction : undefined));
}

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
 * have put something there since; and what it puts back may have lain in room that is gone by now. For anything else, an
 * editor's window sends the room that it makes. Whoever may only comment cannot.
 */
export function keepContentInRoom(context: ActionContext, action: AppAction) {
  const edits = flattenBatch(action);
  const updates = edits.flatMap((edit) => (isAction<ElementUpdateAction>(edit, ELEMENT_UPDATE) ? edit.updates : []));
  correctSender(context, updates);
  const narrowed = updates.filter(takesRoom).map(({ id }) => id);
  const { elements, holder, maker } = context;
  const outside = edits
    .flatMap(getPlacings)
    .filter(
      ({ location }) =>
        isLocationOnCanvas(location) &&
        isBefore(location.position, elements.get(location.parentId)?.content?.canvasOrigin) &&
        (maker?.isReplay || !canSave(getPermission(elements, holder, location.parentId))),
    );
  for (const id of uniq([...narrowed, ...outside.map(({ location }) => location.parentId)])) makeRoom(context, id);
}
