import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentlyEditingElement } from '../../../element/editing/currentlyEditingSelector.ts';
import type { RootState } from '../../../store/storeTypes.ts';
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
