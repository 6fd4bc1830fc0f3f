import { type MouseEvent, type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { keepEditorFocus } from '../../utils/dom/domUtil.ts';
import { Button, type ButtonProps } from '../buttons/Button.tsx';
import { closePopupsInSection, togglePopup } from './popupActions.ts';
import {
  getPopupIdTriggerClass,
  POPUP_TRIGGER_CLASS,
  type PopupSection,
  type PopupStayOpenPredicate,
} from './popupConstants.ts';
import { popupOpenSelector } from './popupOpenSelector.ts';

export type PopupTriggerProps = Omit<ButtonProps, 'children' | 'onToggle' | 'onClick' | 'onClickFn'> & {
  popupId: string;
  children: (isPopupOpen: boolean) => ReactNode;
  stayActivePredicate?: PopupStayOpenPredicate | null;
  /** The other popups of this section close first. */
  closeSection?: PopupSection;
  /** Called with the event on activation, and without one whenever the state has changed. */
  onToggle?: (isOpen: boolean, event?: MouseEvent) => void;
  /** Leaves the focus, and an editor's selection, where it is. */
  preventFocus?: boolean;
  enableDoubleClick?: boolean;
  disableToggleClose?: boolean;
};

export function PopupTrigger({
  popupId,
  children,
  stayActivePredicate,
  closeSection,
  onToggle,
  preventFocus,
  enableDoubleClick,
  disableToggleClose,
  className,
  ...props
}: PopupTriggerProps) {
  const dispatch = useAppDispatch();
  const isPopupOpen = useAppSelector(popupOpenSelector(popupId));
  const wasOpen = useRef(false);
  const reportChange = useEffectEvent(() => onToggle?.(isPopupOpen));

  useEffect(() => {
    if (wasOpen.current !== isPopupOpen) reportChange();
    wasOpen.current = isPopupOpen;
  }, [isPopupOpen]);

  function activate(event: MouseEvent) {
    if (closeSection) dispatch(closePopupsInSection({ section: closeSection, excludedIds: [popupId] }));
    if (!(isPopupOpen && disableToggleClose)) dispatch(togglePopup(popupId, stayActivePredicate));
    onToggle?.(!isPopupOpen, event);
  }

  function handleClick(event: MouseEvent) {
    // The keyboard has no double click: the `detail` of its clicks is 0.
    if (!enableDoubleClick || event.detail === 0) activate(event);
  }

  return (
    <Button
      aria-haspopup="dialog"
      aria-expanded={isPopupOpen}
      {...props}
      {...(preventFocus && { onPointerDown: keepEditorFocus, onMouseDown: keepEditorFocus })}
      className={classNames(
        POPUP_TRIGGER_CLASS,
        getPopupIdTriggerClass(popupId),
        'maintain-enabled-styling',
        className,
      )}
      onClickFn={handleClick}
      onDoubleClickFn={enableDoubleClick ? activate : undefined}
    >
      {children(isPopupOpen)}
    </Button>
  );
}
