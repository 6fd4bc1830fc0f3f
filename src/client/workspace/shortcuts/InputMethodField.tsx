import { type KeyboardEvent, type RefObject, type SyntheticEvent, useEffect, useEffectEvent, useRef } from 'react';
import { standInFor } from '../../canvas/keyboard/stepThroughElements.ts';
import { CANVAS_VIEWPORT_ID } from '../../canvas/utils/canvasConstants.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { getIsTouchSelector } from '../../platform/platformSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { toCssPx } from '../../utils/cssUtil.ts';
import { getIsSelectionCollapsed } from '../../utils/keyboard/contentEditable.ts';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import { takesTypedText, typeConvertedText } from './editingShortcutActions.ts';
import { onBoard } from './shortcutConditions.ts';
import './InputMethodField.scss';

const SCROLLING_KEYS = /^(Page|Home$|End$)/;

/** The text stands below its element while it is converted. The input method shows its suggestions there, too. */
function placeBelow(elementId: string, field: HTMLElement) {
  const element = document.querySelector(`#${CANVAS_VIEWPORT_ID} [data-element-id="${elementId}"]`);
  const { left, bottom, width } = (element ?? document.body).getBoundingClientRect();
  const top = Math.min(bottom, window.innerHeight - field.offsetHeight);
  Object.assign(field.style, { left: toCssPx(left), top: toCssPx(top), width: toCssPx(width) });
}

type FieldProps = { elementId: string; usesInputMethod: RefObject<boolean> };

function FieldFor({ elementId, usesInputMethod }: FieldProps) {
  const { getState, dispatch } = useAppStore();
  const fieldRef = useRef<HTMLTextAreaElement>(null);

  const takeFocus = useEffectEvent(() => {
    const { activeElement } = document;
    const holdsElement = activeElement instanceof HTMLElement && activeElement.dataset.elementId === elementId;
    const isFree =
      (activeElement === document.body || (holdsElement && usesInputMethod.current)) && getIsSelectionCollapsed();
    if (!isFree || !onBoard(getState(), { target: activeElement }) || !takesTypedText(getState())) return;
    if (!fieldRef.current) return;
    dispatch(standInFor(elementId, fieldRef.current));
    fieldRef.current.focus({ preventScroll: true });
  });

  useEffect(() => {
    takeFocus();
    const listening = new AbortController();
    // The press that selects an element puts the focus on the page afterwards, and so does a key that closes something.
    for (const type of ['pointerup', 'dragend', 'keyup', 'focusin'])
      window.addEventListener(type, () => takeFocus(), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, []);

  function takeText({ currentTarget, nativeEvent }: SyntheticEvent<HTMLTextAreaElement>) {
    // The Return that has just closed another field still breaks a line, and does so here, where the focus went.
    const text = currentTarget.value.replaceAll('\n', '');
    if (nativeEvent instanceof InputEvent && nativeEvent.isComposing) return;
    currentTarget.value = '';
    if (!text) return;
    // A dialog that has just opened may not have the focus yet.
    if (onBoard(getState(), { target: currentTarget })) dispatch(typeConvertedText(text));
  }

  /** A field would keep some keys from scrolling the board, and begin a new line. */
  function leaveKeyToBoard(event: KeyboardEvent<HTMLTextAreaElement>) {
    if (SCROLLING_KEYS.test(event.key)) event.currentTarget.blur();
    if (event.key === 'Enter' && !isForInputMethod(event.nativeEvent)) event.preventDefault();
  }

  return (
    <textarea
      ref={fieldRef}
      className="InputMethodField"
      aria-label="Text"
      placeholder=" "
      tabIndex={-1}
      onCompositionStart={({ currentTarget }) => placeBelow(elementId, currentTarget)}
      onCompositionEnd={takeText}
      onInput={takeText}
      onKeyDown={leaveKeyToBoard}
      onBlur={({ currentTarget }) => delete currentTarget.dataset.standsFor}
    />
  );
}

/**
 * Holds the keyboard for the one selected element. Input methods work in text fields only: without this one, the first
 * letter that is typed on a note would stay a Latin one. Where Tab or Escape has put the focus on the element itself, the
 * field takes it over only from people who have used an input method: for all others the element is the better place.
 */
export function InputMethodField() {
  const elementId = useAppSelector((state) => !isCurrentlyEditing(state) && getSingleSelectedElementId(state));
  const isTouch = useAppSelector(getIsTouchSelector);
  const usesInputMethod = useRef(false);

  useEffect(() => {
    const notice = () => (usesInputMethod.current = true);
    window.addEventListener('compositionstart', notice, { once: true });
    return () => window.removeEventListener('compositionstart', notice);
  }, []);

  return elementId && !isTouch && <FieldFor key={elementId} {...{ elementId, usesInputMethod }} />;
}
