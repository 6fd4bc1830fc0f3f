import { useEffect, useEffectEvent } from 'react';
import { isElementInList, isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getSelectedElements } from '../../element/selection/selectedElementsSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';

const isCanvasElementSelected = (state: RootState) => getSelectedElements(state).some(isElementOnCanvas);

/** Keeps the selection to one side: the open inbox, or the canvas. */
export function useManageElementSelectionChanges(
  boardId: string,
  isInboxOpen: boolean,
  deselectAll: () => void,
  closeInbox: () => void,
) {
  const store = useAppStore();
  const hasCanvasSelection = useAppSelector(isCanvasElementSelected);

  // What has just been made in the inbox opens it, and stays selected.
  const handleToggle = useEffectEvent((isOpen: boolean) => {
    const selected = getSelectedElements(store.getState());
    const isInInbox = selected.some((element) => isElementInList(element) && getParentId(element) === boardId);
    if (isOpen ? selected.size > 0 && !isInInbox : isInInbox) deselectAll();
  });
  useEffect(() => handleToggle(isInboxOpen), [isInboxOpen]);

  const handleCanvasSelection = useEffectEvent(() => isInboxOpen && closeInbox());
  useEffect(() => {
    if (hasCanvasSelection) handleCanvasSelection();
  }, [hasCanvasSelection]);
}
