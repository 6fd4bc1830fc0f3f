import { useEffect, useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getOnboardingDisableToolbar } from '../../workspace/onboarding/onboardingSelector.ts';
import type { ToolbarListType } from '../../workspace/toolbar/toolbarTypes.ts';
import { getAnyMatchingSheetOpen } from '../structural/sheet/sheetSelectors.ts';
import { isMoreToolsSheet } from '../structural/sheet/utils/sheetStateUtils.ts';

const getIsMoreToolsSheetOpen = getAnyMatchingSheetOpen(isMoreToolsSheet);

/** The list to show while nothing is selected. One that a button has asked for lasts until the user turns elsewhere. */
export function useDefaultToolbarType(defaultType: ToolbarListType, currentBoardId: string) {
  const [requestedType, setRequestedType] = useState<ToolbarListType>();
  const isMoreToolsSheetOpen = useAppSelector(getIsMoreToolsSheetOpen);
  // A drag or a long press, which end without a click, are no turning away from what the tour shows.
  const releaseEvent = useAppSelector(getOnboardingDisableToolbar) ? 'click' : 'pointerup';

  useEffect(() => setRequestedType(undefined), [defaultType, currentBoardId, isMoreToolsSheetOpen]);

  useEffect(() => {
    function handleRelease({ target }: PointerEvent) {
      if (target instanceof Element && target.closest('[data-sheet-ignore-clicks]')) return;
      // The request ends a frame later, so that a tap on an element goes straight to that element's tools.
      requestAnimationFrame(() => setRequestedType(undefined));
    }
    // On the event's way down: on its way up, a tapped button may have left the bar with its list.
    document.addEventListener(releaseEvent, handleRelease, true);
    return () => document.removeEventListener(releaseEvent, handleRelease, true);
  }, [releaseEvent]);

  return [requestedType ?? defaultType, setRequestedType] as const;
}
