import type { ReactNode } from 'react';
import { OutsideClickManager } from '../../../../components/popupPanel/OutsideClickManager.tsx';
import { PopupVisible } from '../../../../components/popupPanel/PopupVisible.tsx';
import { closePopup } from '../../../../components/popupPanel/popupActions.ts';
import { getPopupIdTriggerClass } from '../../../../components/popupPanel/popupConstants.ts';
import { useClosePopupOnUnmount } from '../../../../components/popupPanel/useClosePopupOnUnmount.ts';
import { FloatingPanel } from '../../../../components/tooltips/FloatingPanel.tsx';
import { type TooltipAlignment, TooltipPosition } from '../../../../components/tooltips/tooltipConstants.ts';
import { useAppDispatch } from '../../../../store/storeHooks.ts';
import { classNames } from '../../../../utils/classNames.ts';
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
