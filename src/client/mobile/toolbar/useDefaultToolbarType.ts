import { useEffect, useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { ToolbarListType } from '../../workspace/toolbar/toolbarTypes.ts';
import { getAnyMatchingSheetOpen } from '../structural/sheet/sheetSelectors.ts';
import { isMoreToolsSheet } from '../structural/sheet/utils/sheetStateUtils.ts';

const getIsMoreToolsSheetOpen = getAnyMatchingSheetOpen(isMoreToolsSheet);

/** The list to show while nothing is selected. One that a button has asked for lasts until the user turns elsewhere. */
export function useDefaultToolbarType(defaultType: ToolbarListType, currentBoardId: string) {
  const [requestedType, setRequestedType] = useState<ToolbarListType>();
  const isMoreToolsSheetOpen = useAppSelector(getIsMoreToolsSheetOpen);

  useEffect(() => setRequestedType(undefined), [defaultType, currentBoardId, isMoreToolsSheetOpen]);

  useEffect(() => {
    function handlePointerUp({ target }: PointerEvent) {
      if (target instanceof Element && target.closest('[data-sheet-ignore-clicks]')) return;
      // A frame later, so that a tap on an element goes straight to that element's tools.
      requestAnimationFrame(() => setRequestedType(undefined));
    }
    document.addEventListener('pointerup', handlePointerUp);
    return () => document.removeEventListener('pointerup', handlePointerUp);
  }, []);

  return [requestedType ?? defaultType, setRequestedType] as const;
}
