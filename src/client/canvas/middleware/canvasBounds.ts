import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { getPlacings } from '#common/elements/elementActionKinds.ts';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { MAXIMUM_POSITION_VALUE, MINIMUM_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, getPoint } from '#common/maths/geometry/point.ts';
import { CanvasSizeError } from '../CanvasSizeError.ts';

export type CanvasPlacement = { kind: 'create' | 'move'; boardId: string; position: Point; transactionId?: number };

const MIN = getPoint(MINIMUM_CANVAS_ORIGIN, MINIMUM_CANVAS_ORIGIN);
const MAX = getPoint(MAXIMUM_POSITION_VALUE, MAXIMUM_POSITION_VALUE);

const FRIENDLY_MESSAGE = "The canvas can't grow this far";

const REFUSALS = {
  create: {
    belowMinimum: 'Cannot extend the canvas origin beyond the minimum',
    aboveMaximum: 'Cannot create element beyond maximum canvas size',
    tip: 'Try creating the content towards the bottom right',
  },
  move: {
    belowMinimum: 'Cannot move an element beyond the minimum canvas origin',
    aboveMaximum: 'Cannot move element beyond maximum canvas size',
    tip: 'Try moving the content towards the bottom right',
  },
};

/** What others did has happened whatever this client thinks of it, and undoing returns to a state that was valid. */
export const isOwnNewChange = (action: AppAction) => !action.remote && !action.isUndo && !action.isRedo;

/** Where lines begin whose ends were dragged: that may be further to the left, or higher up. */
const getLinePlacings = (action: AppAction) =>
  isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)
    ? action.updates.flatMap(({ location }) => (location ? { location } : []))
    : [];

const getPlacementsOf = (action: AppAction): CanvasPlacement[] =>
  [...getPlacings(action), ...getLinePlacings(action)]
    .filter(({ location }) => isLocationOnCanvas(location))
    .map(({ location: { parentId, position } }) => ({
      kind: action.type === ELEMENT_CREATE ? 'create' : 'move',
      boardId: parentId,
      position: asPoint(position ?? {}),
      transactionId: action.transactionId,
    }));

/** The places on canvases at which this user's action puts elements. */
export const getOwnCanvasPlacements = (action: AppAction): CanvasPlacement[] =>
  isOwnNewChange(action) ? flattenBatch(action).filter(isOwnNewChange).flatMap(getPlacementsOf) : [];

/** The refusal of the first placement that lies beyond the limits, if there is one. */
export function findCanvasSizeError(placements: CanvasPlacement[]): CanvasSizeError | undefined {
  for (const { kind, position } of placements) {
    const { belowMinimum, aboveMaximum, tip } = REFUSALS[kind];
    if (position.x < MIN.x || position.y < MIN.y) {
      return new CanvasSizeError(belowMinimum, {
        friendlyMessage: FRIENDLY_MESSAGE,
        tip,
        details: { position, min: MIN },
      });
    }
    if (position.x > MAX.x || position.y > MAX.y) {
      return new CanvasSizeError(aboveMaximum, { friendlyMessage: FRIENDLY_MESSAGE, details: { position, max: MAX } });
    }
  }
  return undefined;
}
