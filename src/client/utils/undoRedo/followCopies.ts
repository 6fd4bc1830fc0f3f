import type { Action } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementUpdate, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import type { UndoPair } from './undoRedoStackActions.ts';

function followCopy(elements: ImQVElementMap, update: ElementUpdate): ElementUpdate {
  const { isCloneUpdate: _former, cloneId = '', ...own } = update;
  const copy = elements.get(cloneId);
  return copy && !isClone(copy) ? { ...own, id: cloneId } : update;
}

/**
 * What is written into a synced copy goes to its original. Once that is out of reach, the copy is a note of its own with
 * the same text, and an undo belongs to it.
 */
export function followCopies(elements: ImQVElementMap, { undo, redo, ...pair }: UndoPair): UndoPair {
  const follow = <Recorded extends Action | undefined>(action: Recorded) =>
    action && isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)
      ? { ...action, updates: action.updates.map((update) => followCopy(elements, update)) }
      : action;
  return { ...pair, undo: follow(undo), redo: follow(redo) };
}
