import { type KeyboardEvent, type ReactNode, useLayoutEffect } from 'react';
import { OutsideClickManager } from '../../../components/popupPanel/OutsideClickManager.tsx';
import { FloatingPanel } from '../../../components/tooltips/FloatingPanel.tsx';
import { useAppDispatch } from '../../../store/storeHooks.ts';
import { closePillPopup, getPillPopupId, type PillKind, returnFocusFromPillPopup } from './taskPillActions.ts';

type TaskPillPopupProps = { kind: PillKind; elementId: string; children: ReactNode };

/** The board's shortcuts would act on the selected list. Escape goes on to close the popup. */
function keepKeys(event: KeyboardEvent) {
  if (event.key !== 'Escape') event.stopPropagation();
}

export function TaskPillPopup({ kind, elementId, children }: TaskPillPopupProps) {
  const dispatch = useAppDispatch();
  const popupId = getPillPopupId(kind, elementId);

  useLayoutEffect(
    () => () => {
      // It is still listed as open when it goes together with its to-do.
      dispatch(closePillPopup(kind, elementId));
      dispatch(returnFocusFromPillPopup(kind, elementId));
    },
    [dispatch, kind, elementId],
  );

  return (
    <FloatingPanel
      className="TaskPillPopup light no-padding"
      selector={`#${popupId}-target`}
      position="bottom"
      pollPosition
    >
      <OutsideClickManager
        visible
        popupId={popupId}
        ignoredClicksSelector=".Toolbar"
        closePopup={() => dispatch(closePillPopup(kind, elementId))}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: only holds back the keys of the controls inside */}
        <div className="popup-content" onKeyDown={keepKeys}>
          {children}
        </div>
      </OutsideClickManager>
    </FloatingPanel>
  );
}
