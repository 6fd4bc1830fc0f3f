import { pascalCase } from 'es-toolkit';
import { type ReactNode, useLayoutEffect } from 'react';
import { OutsideClickManager } from '#client/components/popupPanel/OutsideClickManager.tsx';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipAlignment, TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { keepKeys } from '#client/utils/react/controlEvents.ts';
import { closePillPopup, getPillPopupId, type PillKind, returnFocusFromPillPopup } from './taskPillActions.ts';

const PopupSheet = lazyView(() => import('#client/mobile/structural/sheet/PopupSheet.tsx'), 'PopupSheet');

type TaskPillPopupProps = { kind: PillKind; elementId: string; children: ReactNode };

export function TaskPillPopup({ kind, elementId, children }: TaskPillPopupProps) {
  const dispatch = useAppDispatch();
  const popupId = getPillPopupId(kind, elementId);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const close = () => dispatch(closePillPopup(kind, elementId));

  useLayoutEffect(
    () => () => {
      // The popup is still listed as open when it goes together with its to-do.
      dispatch(closePillPopup(kind, elementId));
      dispatch(returnFocusFromPillPopup(kind, elementId));
    },
    [dispatch, kind, elementId],
  );

  if (isMobile && kind === 'due-date') {
    return (
      <PopupSheet
        sheetId={SheetType.DueDateTool}
        instanceId={elementId}
        label="Due date"
        className="due-date-tool"
        holdsFocus
        onClosed={close}
      >
        {children}
      </PopupSheet>
    );
  }

  return (
    <FloatingPanel
      className={`TaskPillPopup Task${pascalCase(kind)}Popup light no-padding`}
      selector={`#${popupId}-target`}
      position={TooltipPosition.BOTTOM}
      // A centred popup would jump at each pick, because the pill grows and shrinks with it.
      alignment={TooltipAlignment.START}
      pollPosition
    >
      <OutsideClickManager visible popupId={popupId} ignoredClicksSelector="#toolbar" closePopup={close}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: only holds back the keys of the controls inside */}
        <div className="popup-content" onKeyDown={keepKeys}>
          {children}
        </div>
      </OutsideClickManager>
    </FloatingPanel>
  );
}
