import type { ReactNode } from 'react';
import { OutsideClickManager } from '#client/components/popupPanel/OutsideClickManager.tsx';
import { PopupVisible } from '#client/components/popupPanel/PopupVisible.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { getPopupIdTriggerClass } from '#client/components/popupPanel/popupConstants.ts';
import { useClosePopupOnUnmount } from '#client/components/popupPanel/useClosePopupOnUnmount.ts';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { type TooltipAlignment, TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import './SharingPopup.scss';

type SharingPopupProps = { popupId: string; className: string; alignment: TooltipAlignment; children: ReactNode };

/** Floats below its trigger, so that the modal's edge does not cut it off. */
export function SharingPopup({ popupId, className, alignment, children }: SharingPopupProps) {
  const dispatch = useAppDispatch();
  useClosePopupOnUnmount(popupId);

  return (
    <PopupVisible popupId={popupId}>
      <FloatingPanel
        className={classNames('SharingPopup light', className)}
        selector={`.${getPopupIdTriggerClass(popupId)}`}
        position={TooltipPosition.BOTTOM}
        alignment={alignment}
        distance={6}
        showArrow={false}
        pollPosition
      >
        <OutsideClickManager visible popupId={popupId} closePopup={() => dispatch(closePopup(popupId, false))}>
          {children}
        </OutsideClickManager>
      </FloatingPanel>
    </PopupVisible>
  );
}
