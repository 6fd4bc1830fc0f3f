import type { AppThunk } from '../../store/storeTypes.ts';
import { isOutOfSight } from '../dnd/elementDropActions.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '../selection/selectionActions.ts';
import type { FileCreation } from './createFileElements.ts';

/** Selects what the files become. While large ones are read, people may have gone on with something else. */
export const selectOnceAdded = (): AppThunk<FileCreation['onCreate']> => (dispatch, getState) => {
  const selectedIds = getSelectedElementIds(getState());
  return (elements) => {
    const hasGoneOn = isCurrentlyEditing(getState()) || getSelectedElementIds(getState()) !== selectedIds;
    if (hasGoneOn || isOutOfSight(getState(), elements[0].location)) return;
    dispatch(selectOnlyElements({ ids: elements.map(({ id }) => id) }));
  };
};
