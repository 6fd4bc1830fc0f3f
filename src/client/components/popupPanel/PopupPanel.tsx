import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { OutsideClickManager, type OutsideClickManagerProps } from './OutsideClickManager.tsx';
import { PopupErrorBoundary } from './PopupErrorBoundary.tsx';
import { closePopup } from './popupActions.ts';
import { ARROW_DIR, type ArrowDir } from './popupConstants.ts';
import { popupOpenSelector } from './popupOpenSelector.ts';
import './PopupPanel.scss';

type PopupPanelProps = Omit<OutsideClickManagerProps, 'visible' | 'closePopup'> & {
  popupId: string;
  forceVisible?: boolean;
  padded?: boolean;
  arrowDir?: ArrowDir;
  className?: string;
};

/** Its owner places it by style; `--popup-arrow-position` moves the arrow along its edge. */
export function PopupPanel({
  forceVisible,
  padded,
  arrowDir = ARROW_DIR.top,
  className,
  children,
  ...props
}: PopupPanelProps) {
  const { popupId, stayOpen } = props;
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(popupOpenSelector(popupId));
  const isMobile = useAppSelector(selectIsMobileAppMode);
  if (!isOpen && !forceVisible) return null;

  return (
    <div className={classNames('PopupPanel', className, !isMobile && `arrow-${arrowDir}`, { padded })}>
      <OutsideClickManager
        {...props}
        visible={isOpen}
        stayOpen={isMobile || stayOpen}
        closePopup={() => dispatch(closePopup(popupId, false))}
      >
        <PopupErrorBoundary popupId={popupId}>
          <div className="popup-content">{children}</div>
        </PopupErrorBoundary>
      </OutsideClickManager>
    </div>
  );
}
