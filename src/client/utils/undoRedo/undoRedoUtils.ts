import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ElementUpdateType,
} from '#common/elements/elementConstants.ts';
import { isReactionUpdate } from '#common/reactions/applyReaction.ts';

const STEP_TYPES = new Set([
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_UPDATE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_SET_TYPE,
  ELEMENT_CONVERT_TO_CLONE,
  COMMENTS_ADD,
  COMMENTS_UPDATE,
  COMMENTS_DELETE,
]);

const isReaction = (action: AppAction) =>
  isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) &&
  action.updates.some(({ updateType }) => isReactionUpdate(updateType));

/** Room on a canvas is made for what is put there, and goes with it. */
const makesRoom = (action: AppAction) =>
  isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) && action.updateType === ElementUpdateType.CANVAS_ORIGIN;

/** Whether the action is worth an undo of its own. Other undoable actions only accompany one that is. */
export const makesUndoStep = (action: AppAction) =>
  STEP_TYPES.has(action.type) && !makesRoom(action) && (!action.silent || isReaction(action));
