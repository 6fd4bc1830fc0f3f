import { Icon } from '../../components/icons/Icon.tsx';
import { PopupTrigger } from '../../components/popupPanel/PopupTrigger.tsx';
import { PopupVisible } from '../../components/popupPanel/PopupVisible.tsx';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { useClosePopupOnUnmount } from '../../components/popupPanel/useClosePopupOnUnmount.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { keepActivationKeys } from '../../utils/react/controlEvents.ts';
import './ElementReactions.scss';

const ElementReactionPopup = lazyView(() => import('./ElementReactionPopup.tsx'), 'ElementReactionPopup');

/** Events in the popup are held back: through the portal, they would reach the element too. */
const HELD_BACK_EVENTS = {
  onMouseDown: stopEventPropagation,
  onClick: stopEventPropagation,
  onDoubleClick: stopEventPropagation,
  onContextMenu: stopEventPropagation,
  onKeyDown: keepActivationKeys,
};

export function ElementReactionAddButton({ elementId, className }: { elementId: string; className?: string }) {
  const popupId = `reaction-${elementId}`;
  const isPopupOpen = useAppSelector(popupOpenSelector(popupId));
  const isMobile = useAppSelector(selectIsMobileAppMode);
  useClosePopupOnUnmount(popupId);

  return (
    <div
      className={classNames('ElementReactionAddButton', className, { 'sheet-trigger': isMobile })}
      {...HELD_BACK_EVENTS}
    >
      <PopupTrigger
        className={classNames('add-icon', { active: isPopupOpen })}
        popupId={popupId}
        aria-label="Add reaction"
        preventFocus
      >
        {() => <Icon name="reaction-add" />}
      </PopupTrigger>
      <PopupVisible popupId={popupId}>
        <ElementReactionPopup popupId={popupId} elementIds={[elementId]} />
      </PopupVisible>
    </div>
  );
}
