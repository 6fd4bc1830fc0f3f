import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { DEBUG_TOOLS } from '#client/debug/debugConstants.ts';
import { debugToolProperty } from '#client/debug/debugStateSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useBackLayer } from '#client/routing/useBackLayer.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { stopEventPropagation } from '#client/utils/dom/domUtil.ts';
import { useEscapeLayer } from '#client/utils/keyboard/useEscapeLayer.ts';
import type { SheetProps } from './hooks/useSheet.ts';
import { useSheetFocus } from './hooks/useSheetFocus.ts';
import { useSheetHandlers } from './hooks/useSheetHandlers.ts';
import { useSheetInitialisation } from './hooks/useSheetInitialisation.ts';
import { useSheetObstructionHandler } from './hooks/useSheetObstructionHandler.ts';
import { useSheetPosition } from './hooks/useSheetPosition.ts';
import { SheetContext } from './SheetContext.ts';
import { SheetPortal } from './SheetPortal.ts';
import { sheetConfig } from './sheetConfig.ts';
import { initialiseSnapPoints } from './utils/snapPointUtils.ts';
import './Sheet.scss';

const SnapPointsDebugger = lazyView(() => import('./SnapPointsDebugger.tsx'), 'SnapPointsDebugger');
const getShowsSnapPoints = debugToolProperty(DEBUG_TOOLS.MOBILE, 'showSheetSnapPoints');

type MountedSheetProps = { sheet: SheetProps; onClosed: () => void; children: ReactNode };

function MountedSheet({ sheet, onClosed, children }: MountedSheetProps) {
  const { isSheetOpen, preventDismiss, showToolbar } = sheet;
  const initialSnapPoint = useSheetInitialisation(sheet);
  const settle = useSheetPosition(sheet, onClosed);
  const snapPoints = initialiseSnapPoints([...(sheet.snapPoints ?? []), initialSnapPoint], preventDismiss);
  const showsSnapPoints = useAppSelector(getShowsSnapPoints);
  const handleKeyDown = useSheetFocus(sheet);
  useSheetHandlers(sheet, snapPoints, settle);
  useSheetObstructionHandler(sheet);
  useEscapeLayer(isSheetOpen, preventDismiss ? undefined : sheet.dispatchCloseSheet, sheet.sheetRef);

  return (
    // biome-ignore lint/a11y: a portal's events would reach the tool or element that holds the sheet
    <div
      className={classNames('SheetLayer', { closing: !isSheetOpen, 'with-toolbar': showToolbar })}
      onClick={stopEventPropagation}
      onDoubleClick={stopEventPropagation}
      onMouseDown={stopEventPropagation}
      onKeyDown={handleKeyDown}
    >
      <SheetContext value={sheet}>{children}</SheetContext>
      {showsSnapPoints && <SnapPointsDebugger {...{ snapPoints, initialSnapPoint }} />}
    </div>
  );
}

/** A panel that slides up from the window's bottom edge. Its children are drawn only while it is in sight. */
export function Sheet({ children, ...sheet }: SheetProps & { children: ReactNode }) {
  const { isSheetOpen, openByDefault, dispatchOpenSheet, dispatchCloseSheet } = sheet;
  const isBackLayer = isSheetOpen && !sheet.preventDismiss && !sheetConfig[sheet.sheetId]?.hasAddress;
  useBackLayer(isBackLayer, dispatchCloseSheet);
  const [isSheetMounted, setIsSheetMounted] = useState(false);

  useEffect(() => {
    if (openByDefault) dispatchOpenSheet();
  }, [openByDefault, dispatchOpenSheet]);

  useEffect(() => {
    if (isSheetOpen) setIsSheetMounted(true);
  }, [isSheetOpen]);

  // Nothing else would ever close the record of a view that is gone.
  const closeRecord = useEffectEvent((close: () => void) => isSheetOpen && close());
  useEffect(() => () => void closeRecord(dispatchCloseSheet), [dispatchCloseSheet]);

  function handleClosed() {
    setIsSheetMounted(false);
    sheet.onCloseTransitionEnd?.();
  }

  if (!isSheetMounted) return null;
  return (
    <SheetPortal>
      <MountedSheet sheet={sheet} onClosed={handleClosed}>
        {children}
      </MountedSheet>
    </SheetPortal>
  );
}
