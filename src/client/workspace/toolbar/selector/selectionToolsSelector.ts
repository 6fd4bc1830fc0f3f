import { getCurrentlyEditingElement } from '#client/element/editing/currentlyEditingSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { editedOrSelectedElementsSelector, selectedChildElementsSelector } from './toolbarSelector.ts';

/** The to-do that the task tools act on: the edited one, or the only one of the one selected list. */
export function getSelectedTaskSelector(state: RootState) {
  const edited = getCurrentlyEditingElement(state);
  if (isTask(edited)) return edited;

  const children = selectedChildElementsSelector(state);
  return children.size === 1 && isTaskList(editedOrSelectedElementsSelector(state).first())
    ? children.first()
    : undefined;
}

export const getSelectedTaskIdSelector = (state: RootState) => getElementId(getSelectedTaskSelector(state));
