import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { toCssPx } from '../cssUtil.ts';
import { pageToElementPosition } from './domUtil.ts';

const FAKE_INPUT_ELEMENT_ID = 'fake-element-create-input';

type FakeInputOptions = { allowAutocomplete?: boolean; readOnly?: boolean; inputType?: string };

function getFakeInput() {
  const existing = document.getElementById(FAKE_INPUT_ELEMENT_ID);
  if (existing instanceof HTMLInputElement) return existing;
  const attributes = { id: FAKE_INPUT_ELEMENT_ID, className: FAKE_INPUT_ELEMENT_ID, tabIndex: -1, ariaLabel: 'Text' };
  return Object.assign(document.createElement('input'), attributes);
}

/** A phone raises its keyboard only in answer to a touch. This field takes the focus until the real one exists. */
export function focusFakeInput(point: Point, container: Element | null | undefined, options: FakeInputOptions = {}) {
  if (!platformSingleton.features.isTouch || !container) return;
  const { allowAutocomplete = true, readOnly = false, inputType = 'text' } = options;
  const { x, y } = pageToElementPosition(point, container);

  const input = getFakeInput();
  if (input.parentElement !== container) container.append(input);
  Object.assign(input.style, { left: toCssPx(x + container.scrollLeft), top: toCssPx(y + container.scrollTop) });
  Object.assign(input, { readOnly, autocomplete: allowAutocomplete ? 'on' : 'off', type: inputType });
  input.focus({ preventScroll: true });

  // The keyboard stays up, but nothing can be typed into a field that nobody sees.
  if (!readOnly) requestAnimationFrame(() => (input.readOnly = true));
}

export const holdFocus = (options?: FakeInputOptions) =>
  focusFakeInput({ x: 0, y: 0 }, document.querySelector('.MobileWorkspace'), options);

export const holdFocusWithoutKeyboard = () => holdFocus({ readOnly: true });
