import type { AppThunk } from '../../store/storeTypes.ts';
import { isOutOfSight } from '../dnd/elementDropActions.ts';
import { getIsAnnotationModeEnabled } from '../drawing/annotation/annotationSelector.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '../selection/selectionActions.ts';
import type { FileCreation } from './createFileElements.ts';

/** Selects what the files become, unless people write or draw, or have selected something else while large ones were read. */
export const selectOnceAdded = (): AppThunk<FileCreation['onCreate']> => (dispatch, getState) => {
  const selectedIds = getSelectedElementIds(getState());
  return (elements) => {
    const state = getState();
    const isBusy = isCurrentlyEditing(state) || getIsAnnotationModeEnabled(state);
    if (isBusy || getSelectedElementIds(state) !== selectedIds || isOutOfSight(state, elements[0].location)) return;
    dispatch(selectOnlyElements({ ids: elements.map(({ id }) => id) }));
  };
};
