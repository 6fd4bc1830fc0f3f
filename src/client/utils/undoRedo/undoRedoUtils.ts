import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { isCommentChange } from '#common/comments/commentActions.ts';
import { canBeTakenBack } from '#common/elements/elementActionKinds.ts';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE, ElementUpdateType } from '#common/elements/elementConstants.ts';
import { isReactionUpdate } from '#common/reactions/applyReaction.ts';

const isReaction = (action: AppAction) =>
  isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) &&
  action.updates.some(({ updateType }) => isReactionUpdate(updateType));

/** Room on a canvas is made for what is put there, and goes with it. */
const makesRoom = (action: AppAction) =>
  isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) && action.updateType === ElementUpdateType.CANVAS_ORIGIN;

/** Whether the action is worth an undo of its own. Other undoable actions only accompany one that is. */
export const makesUndoStep = (action: AppAction) =>
  (canBeTakenBack(action) || isCommentChange(action)) && !makesRoom(action) && (!action.silent || isReaction(action));
