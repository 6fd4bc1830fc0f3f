import { useEffect, useEffectEvent } from 'react';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getSelectedElements } from '../../element/selection/selectedElementsSelector.ts';
import { isSelectedInInbox } from '../../inbox/inboxSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';

const isCanvasElementSelected = (state: RootState) => getSelectedElements(state).some(isElementOnCanvas);

/** Keeps the selection to one side: the open inbox, or the canvas. */
export function useManageElementSelectionChanges(
  isInboxOpen: boolean,
  deselectAll: () => void,
  closeInbox: () => void,
) {
  const store = useAppStore();
  const hasCanvasSelection = useAppSelector(isCanvasElementSelected);

  // What has just been made in the inbox opens it, and stays selected.
  const handleToggle = useEffectEvent((isOpen: boolean) => {
    const state = store.getState();
    const isInInbox = isSelectedInInbox(state);
    if (isOpen ? getSelectedElements(state).size > 0 && !isInInbox : isInInbox) deselectAll();
  });
  useEffect(() => handleToggle(isInboxOpen), [isInboxOpen]);

  const handleCanvasSelection = useEffectEvent(() => isInboxOpen && closeInbox());
  useEffect(() => {
    if (hasCanvasSelection) handleCanvasSelection();
  }, [hasCanvasSelection]);
}
