import { useMemo, useRef } from 'react';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { closeSheet, openSheet, updateSheetActiveSnapPoint } from '../sheetActions.ts';
import { getIsSheetOpen, getSheetActiveSnapPoint, getSheetKey } from '../sheetSelectors.ts';
import type { SheetType } from '../sheetTypes.ts';
import type { DefaultSnapPoint } from '../utils/snapPointUtils.ts';

/** Binds a view to its sheet in the store. The result is spread onto `Sheet`. */
export function useSheet(sheetId: SheetType, instanceId?: string) {
  const dispatch = useAppDispatch();
  const dispatchers = useMemo(
    () => ({
      dispatchOpenSheet: () => void dispatch(openSheet(sheetId, instanceId)),
      dispatchCloseSheet: () => void dispatch(closeSheet(sheetId, instanceId)),
      dispatchUpdateActiveSnapPoint: (snapPoint: number) =>
        void dispatch(updateSheetActiveSnapPoint(snapPoint, sheetId, instanceId)),
    }),
    [dispatch, sheetId, instanceId],
  );

  return {
    sheetRef: useRef<HTMLDivElement>(null),
    sheetContentRef: useRef<HTMLDivElement>(null),
    sheetId,
    sheetKey: getSheetKey(sheetId, instanceId),
    isSheetOpen: useAppSelector(getIsSheetOpen(sheetId, instanceId)),
    activeSnapPoint: useAppSelector(getSheetActiveSnapPoint(sheetId, instanceId)),
    ...dispatchers,
  };
}

type SheetControls = ReturnType<typeof useSheet>;

export type SheetProps = SheetControls & {
  className?: string;
  /** Where the sheet may rest besides its default, as shares of the window's height. */
  snapPoints?: readonly number[];
  defaultSnapPoint?: DefaultSnapPoint;
  preventDismiss?: boolean;
  openByDefault?: boolean;
  /** Puts the sheet below the toolbar instead of over it. */
  showToolbar?: boolean;
  onOpenTransitionEnd?: () => void;
  onCloseTransitionStart?: () => void;
  onCloseTransitionEnd?: () => void;
};
