import { type MouseEvent, type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getArePointsClose } from '#common/maths/geometry/point.ts';
import { classNames } from '../../utils/classNames.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { focusFirstOf, getTabbableElements } from '../../utils/dom/tabbableElements.ts';
import { TakesKeyboardContext } from '../../utils/keyboard/heldKeys.ts';
import { useEscapeLayer } from '../../utils/keyboard/useEscapeLayer.ts';
import { isMidSentence, useWriting } from '../../utils/keyboard/useWriting.ts';
import { ModalBackButton } from './ModalBackButton.tsx';
import { ModalCloseButton } from './ModalCloseButton.tsx';
import { ModalErrorBoundary } from './ModalErrorBoundary.tsx';
import { useModalTransition } from './modalTransition.ts';
import { useModalFocus } from './useModalFocus.ts';
import { useNamedByHeading } from './useNamedByHeading.ts';
import './Modal.scss';

export type ModalProps = {
  className?: string;
  /** Dims what lies behind. */
  overlay?: boolean;
  /** Without it the user cannot close the modal. */
  close?: () => void;
  disableClose?: boolean | string;
  hideClose?: boolean;
  showBack?: boolean;
  fillScreen?: boolean;
  autoWidth?: boolean;
  /** False leaves headings and paragraphs alone. */
  styled?: boolean;
  padding?: boolean;
  alignTop?: boolean;
  noTransition?: boolean;
  outsideModalChildren?: ReactNode;
  modalName?: string;
  /** It waits for a pause of whoever is writing, and leaves them the keys. An alert always does. */
  opensByItself?: boolean;
  role?: 'dialog' | 'alertdialog';
  /** For a modal without a heading; else its first heading names it. */
  label?: string;
  children?: ReactNode;
};

/** Tabbing past either end of the modal lands here. */
// biome-ignore lint/a11y: it hands the focus on at once
const FocusGuard = ({ onFocus }: { onFocus: () => void }) => <span tabIndex={0} onFocus={onFocus} />;

/** In pixels. A press that travels further, such as a stroke across the paper, is no click. */
const CLICK_TOLERANCE = 20;

/** A click on the veil closes the modal, unless it began or ended inside (selecting text) or is busy closing a popup. */
function useVeilHandlers(close: (() => void) | undefined) {
  const veilPress = useRef<Point>(undefined);
  return {
    onPointerDownCapture(event: MouseEvent) {
      const { target, currentTarget } = event;
      const isOnVeil = target === currentTarget && !currentTarget.querySelector('[data-closable]');
      veilPress.current = isOnVeil ? getClientPoint(event) : undefined;
    },
    onClick(event: MouseEvent) {
      const { target, currentTarget, clientX, clientY } = event;
      // A press that ends inside is a click on the veil, too, for the browser.
      const isOnVeil = target === currentTarget && document.elementFromPoint(clientX, clientY) === currentTarget;
      if (isOnVeil && getArePointsClose(veilPress.current, getClientPoint(event), CLICK_TOLERANCE)) close?.();
    },
  };
}

export function Modal(props: ModalProps) {
  const { className, overlay, close, disableClose, hideClose, showBack, styled = true, padding = true } = props;
  const frameRef = useRef<HTMLDivElement>(null);
  const positionerRef = useRef<HTMLDivElement>(null);
  const boxRef = useRef<HTMLDivElement>(null);
  const { transitionClassName, isLeaving } = useModalTransition();
  const dismiss = disableClose ? undefined : close;
  const veilHandlers = useVeilHandlers(overlay ? dismiss : undefined);
  const { opensByItself = props.role === 'alertdialog' } = props;
  const writing = useWriting(opensByItself, frameRef);
  const takesKeys = !isLeaving && !writing;

  function handleEscape() {
    if (!opensByItself || !isMidSentence()) dismiss?.();
  }
  // In a pause the notice is seen above the text, so it is what Escape closes.
  const takesEscape = takesKeys || (!isLeaving && writing === 'pausing' && !!dismiss);
  useEscapeLayer(takesEscape, handleEscape, frameRef);
  useModalFocus(frameRef, takesKeys);
  useNamedByHeading(boxRef, props.label);

  const getTabStops = () => getTabbableElements(positionerRef.current);
  const frameStates = { overlay, 'no-transition': props.noTransition, 'align-top': props.alignTop };
  const boxStates = {
    StyledPageContent: styled,
    'fill-screen': props.fillScreen,
    'auto-width': props.autoWidth,
    'no-padding': !padding,
  };
  const dialog = { role: props.role ?? 'dialog', 'aria-modal': true, 'aria-label': props.label, tabIndex: -1 };

  return createPortal(
    <div
      ref={frameRef}
      className={classNames('FullScreenModal', transitionClassName, frameStates)}
      inert={isLeaving}
      hidden={writing === 'typing'}
    >
      <FocusGuard onFocus={() => focusFirstOf([...getTabStops().reverse(), boxRef.current])} />
      <div ref={positionerRef} className="modal-positioner" {...veilHandlers}>
        <div
          ref={boxRef}
          {...dialog}
          className={classNames('Modal', className, boxStates)}
          data-modal-name={props.modalName}
        >
          {showBack && <ModalBackButton />}
          <TakesKeyboardContext value={false}>
            <ModalErrorBoundary>{props.children}</ModalErrorBoundary>
          </TakesKeyboardContext>
          <ModalCloseButton close={close} disableClose={disableClose} hideClose={hideClose} />
        </div>
        {props.outsideModalChildren}
      </div>
      <FocusGuard onFocus={() => focusFirstOf([...getTabStops(), boxRef.current])} />
    </div>,
    document.getElementById('app') ?? document.body,
  );
}
