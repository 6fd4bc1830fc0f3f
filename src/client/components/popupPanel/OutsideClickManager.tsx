import { type ReactNode, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { useBackLayer } from '../../routing/useBackLayer.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { focusFirstOf, getTabbableElements } from '../../utils/dom/tabbableElements.ts';
import { isInTextField, isPageItself } from '../../utils/keyboard/keyBindings.ts';
import { useEscapeLayer } from '../../utils/keyboard/useEscapeLayer.ts';
import { getPopupIdTriggerClass } from './popupConstants.ts';
import './OutsideClickManager.scss';

export type OutsideClickManagerProps = {
  visible?: boolean;
  closePopup: () => void;
  /** Presses on this popup's trigger are left to the trigger. */
  popupId?: string;
  /** Neither a press outside nor Escape closes it. */
  stayOpen?: boolean;
  ignoredClicksSelector?: string;
  closeOnMouseUp?: boolean;
  /** A click inside closes it too, after it has done its work. */
  ignoreClickContainment?: boolean;
  children?: ReactNode;
};

const getTriggerSelector = (popupId: string) => `[class~="${getPopupIdTriggerClass(popupId)}"]`;

/** The keyboard follows into a popup that it opened, and comes back to the trigger afterwards. */
function followWithFocus(popup: HTMLElement | null, popupId: string) {
  const trigger = document.querySelector<HTMLElement>(getTriggerSelector(popupId));
  if (!trigger?.matches(':focus-visible')) return;

  // The content of a popup may still be loading when it opens.
  const arrivals = new MutationObserver(() => enter());
  function enter() {
    if (document.activeElement !== trigger || focusFirstOf(getTabbableElements(popup))) arrivals.disconnect();
  }
  if (popup) arrivals.observe(popup, { childList: true, subtree: true });
  enter();

  return () => {
    arrivals.disconnect();
    if (document.activeElement === document.body) trigger.focus();
  };
}

/** Closes a popup on Escape and on a press outside it. What its children draw through portals counts as inside. */
export function OutsideClickManager(props: OutsideClickManagerProps) {
  const { visible, closePopup, popupId, stayOpen, ignoredClicksSelector, closeOnMouseUp, children } = props;
  const store = useAppStore();
  const rootRef = useRef<HTMLDivElement>(null);
  const insidePress = useRef<Event>(null);
  const closesOnRelease = useRef(false);
  const isClosable = !!visible && !stayOpen;
  // Read while drawing, before a field of the popup takes the focus.
  const opener = useMemo(() => (visible ? document.activeElement : null), [visible]);

  function handleEscape() {
    if (popupId && rootRef.current?.contains(document.activeElement)) {
      const trigger = document.querySelector<HTMLElement>(getTriggerSelector(popupId));
      const isWriting =
        opener instanceof HTMLElement && opener.isConnected && isInTextField(opener) && !opener.matches('[readonly]');
      (isWriting ? opener : trigger)?.focus({ preventScroll: isWriting });
    }
    closePopup();
  }
  useEscapeLayer(isClosable, handleEscape, rootRef);
  useBackLayer(isClosable, handleEscape);

  const judgePress = useEffectEvent((event: Event) => {
    const exempt = [ignoredClicksSelector, popupId && getTriggerSelector(popupId)].filter(Boolean).join();
    const isExempt = exempt && event.target instanceof Element && event.target.closest(exempt);
    if (event === insidePress.current || isExempt) return;
    if (closeOnMouseUp) closesOnRelease.current = true;
    else closePopup();
  });

  // A finger is released before its drag drops, which may be into this popup.
  const handleRelease = useEffectEvent(() => {
    if (closesOnRelease.current && !isDraggingSelector(store.getState())) closePopup();
    closesOnRelease.current = false;
  });

  // Left open, the popup would cover what the focus goes on to.
  function closeWhenLeft() {
    const ownPlaces = ['.OutsideClickManager', popupId && getTriggerSelector(popupId)].filter(Boolean).join();
    if (!document.activeElement?.closest(ownPlaces)) closePopup();
  }

  const judgeKey = useEffectEvent(({ key, target }: KeyboardEvent) => {
    const isAtTrigger = popupId && target instanceof Element && target.closest(getTriggerSelector(popupId));
    if (key === 'Tab' && (isAtTrigger || isPageItself(target))) requestAnimationFrame(closeWhenLeft);
  });

  useEffect(() => {
    if (!isClosable) return;
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };

    // A press is judged at its target: by then React has told whether it is inside, and no handler has stopped it yet.
    function handlePress({ target }: Event) {
      closesOnRelease.current = false;
      target?.addEventListener('pointerdown', (event) => judgePress(event), { ...options, once: true });
    }
    document.addEventListener('pointerdown', handlePress, options);
    document.addEventListener('pointerup', () => handleRelease(), options);
    document.addEventListener('keydown', (event) => judgeKey(event), options);
    return () => listening.abort();
  }, [isClosable]);

  useEffect(() => (visible && popupId ? followWithFocus(rootRef.current, popupId) : undefined), [visible, popupId]);

  const handlers = {
    onKeyDownCapture: ({ key }: { key: string }) => {
      if (isClosable && key === 'Tab') requestAnimationFrame(closeWhenLeft);
    },
    onPointerDownCapture: ({ nativeEvent }: { nativeEvent: Event }) => {
      insidePress.current = nativeEvent;
    },
    onClick: isClosable && props.ignoreClickContainment ? () => closePopup() : undefined,
  };

  return (
    <div ref={rootRef} className="OutsideClickManager" data-closable={isClosable || undefined} {...handlers}>
      {children}
    </div>
  );
}
