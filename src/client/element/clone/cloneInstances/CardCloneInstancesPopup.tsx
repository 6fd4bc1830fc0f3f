import { OutsideClickManager } from '#client/components/popupPanel/OutsideClickManager.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { getPopupIdTriggerClass } from '#client/components/popupPanel/popupConstants.ts';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { CardCloneInstancesPopupContent } from './CardCloneInstancesPopupContent.tsx';
import './CardCloneInstancesPopup.scss';

export function CardCloneInstancesPopup({ popupId, elementId }: { popupId: string; elementId: string }) {
  const dispatch = useAppDispatch();
  return (
    <FloatingPanel
      className="CardCloneInstancesPopup light"
      selector={`.${getPopupIdTriggerClass(popupId)}`}
      position="bottom"
      pollPosition
    >
      <OutsideClickManager visible popupId={popupId} closePopup={() => dispatch(closePopup(popupId, false))}>
        <div className="popup-content">
          <CardCloneInstancesPopupContent elementId={elementId} />
        </div>
      </OutsideClickManager>
    </FloatingPanel>
  );
}
