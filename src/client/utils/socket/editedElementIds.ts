import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isCommentChange } from '#common/comments/commentActions.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_DUPLICATE_CONTENTS,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_RESET_SCORES } from '#common/elements/elementsConstants.ts';
import type { ContentsDuplicationAction } from '../../element/duplicate/elementDuplicateActions.ts';

function getIds(action: ElementAction | ContentsDuplicationAction): string[] {
  switch (action.type) {
    case ELEMENT_CREATE:
    case ELEMENT_DELETE:
    case ELEMENT_DIFF_UPDATE:
    case ELEMENT_MOVE_AND_UPDATE:
    case ELEMENT_SET_TYPE:
    case ELEMENT_CONVERT_TO_CLONE:
      return [action.id];
    case ELEMENT_CONVERT_TO_CLONE_REVERT:
      return [action.clonedElementId];
    case ELEMENT_UPDATE:
      return action.updates.map(({ id }) => id);
    case ELEMENT_MOVE_MULTI:
      return action.moves.map(({ id }) => id);
    case ELEMENTS_RESET_SCORES:
      return action.scores.map(({ id }) => id);
    case ELEMENT_DUPLICATE_CONTENTS:
      return action.elements.map(({ newElementId }) => newElementId);
    default:
      return [];
  }
}

/** The elements that an action changes, for a comment its thread; none for an action that is no edit. */
export const getEditedElementIds = (action: AppAction) =>
  flattenBatch(action).flatMap((member) =>
    isCommentChange(member) ? [member.threadId] : getIds(member as ElementAction),
  );

export const isElementEdit = (action: AppAction) => getEditedElementIds(action).length > 0;
