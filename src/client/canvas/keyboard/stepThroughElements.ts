// Tab goes from element to element, as it goes from button to button. Only one of them is ever a stop of the page's own
// order, so a large board costs no more than a small one, and Escape leaves it at once.
import { getElementDisplayName } from '#common/elements/elementRegistry.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { isReadOnly } from '#common/permissions/permissionUtil.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds, getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getRemoteHolderId } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isPageItself } from '../../utils/keyboard/keyBindings.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { revealOnCanvas } from '../scroll/revealOnCanvas.ts';
import { CANVAS_VIEWPORT_ID } from '../utils/canvasConstants.ts';
import { getTabOrder } from './elementTabOrder.ts';
import { getSpokenText } from './spokenText.ts';

export type BoardEdge = 'start' | 'end';

/** Far elements come into the page a moment after the canvas has been scrolled to them. */
const MOUNTING_FRAMES = 20;

/** The stops inside an element. A text that Enter edits needs no stop of its own. */
const CONTROLS = 'a[href], button:not(:disabled), input, select, textarea, [tabindex="0"]:not(.text)';

const getViewport = () => document.getElementById(CANVAS_VIEWPORT_ID);
const findNode = (id: string) => getViewport()?.querySelector<HTMLElement>(`[data-element-id="${id}"]`);
const findHolder = (node: Element) => node.closest<HTMLElement>('[data-element-id]');

let isLeaving = false;

/** Puts the focus on the edge, from where the browser goes on to what stands before or after the board. */
function leaveBoard(edge: BoardEdge) {
  isLeaving = true;
  getViewport()?.querySelector<HTMLElement>(`.BoardEdge.${edge}`)?.focus({ preventScroll: true });
  isLeaving = false;
}

/** Gives the focus to an element, which can take it, and is announced, only for as long as it has it. */
function focusElementNode(state: RootState, id: string, node: HTMLElement) {
  const name = getElementDisplayName(getElementType(getElements(state).get(id))) ?? 'Element';
  const text = getSpokenText(node);
  const attributes = { tabindex: '-1', role: 'group', 'aria-label': text ? `${name}: ${text}` : name };
  for (const [key, value] of Object.entries(attributes)) node.setAttribute(key, value);

  const listeners = new AbortController();
  const { signal } = listeners;
  node.addEventListener('keydown', ({ key, target }) => key === 'Escape' && target === node && leaveBoard('end'), {
    signal,
  });
  node.addEventListener(
    'blur',
    () => {
      listeners.abort();
      for (const key of Object.keys(attributes)) node.removeAttribute(key);
    },
    { signal },
  );
  node.focus({ preventScroll: true });
}

const focusElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const canvasId = getElementPathIds(elements, id).find((each) => isElementOnCanvas(elements.get(each)));
    // On a board that one can only read, only the tiles of boards are selected, to be opened.
    const isSelectable = !isReadOnly(getCurrentBoardPermissions(getState())) || isBoardLike(elements.get(id));
    dispatch(selectOnlyElements({ ids: isSelectable ? [id] : [] }));
    dispatch(revealOnCanvas(canvasId ? [canvasId] : []));

    function focusOnceMounted(framesLeft: number) {
      const node = findNode(id);
      if (node) focusElementNode(getState(), id, node);
      else if (framesLeft > 0) requestAnimationFrame(() => focusOnceMounted(framesLeft - 1));
    }
    focusOnceMounted(MOUNTING_FRAMES);
  };

/** A text or a menu that a key closes would leave the focus nowhere. It goes back to the element. */
export const returnFocusToElement = (): AppThunk => (_dispatch, getState) => {
  requestAnimationFrame(() => {
    const id = getSingleSelectedElementId(getState());
    const isFree = isPageItself(document.activeElement) && !isCurrentlyEditing(getState());
    const node = id && isFree && findNode(id);
    if (node) focusElementNode(getState(), id, node);
  });
};

/** Takes the focus that comes to an edge of the board from outside. */
export const enterBoard =
  (edge: BoardEdge): AppThunk =>
  (dispatch, getState) => {
    const id = getTabOrder(getState()).at(edge === 'start' ? 0 : -1);
    if (!isLeaving && id) dispatch(focusElement(id));
  };

/** The next link, tick box or button inside the element that has the focus. */
function findNextControl(target: Element, isBack: boolean) {
  const holder = findHolder(target);
  if (!holder) return undefined;
  const controls = [...holder.querySelectorAll<HTMLElement>(CONTROLS)].filter(
    (control) => findHolder(control) === holder && control.checkVisibility(),
  );
  const index = controls.indexOf(target as HTMLElement);
  if (isBack) return index > 0 ? controls[index - 1] : index === 0 ? holder : undefined;
  return controls[index + 1];
}

/** The field for input methods can have the focus in place of an element. */
function getMeantNode(target: EventTarget | null) {
  const id = target instanceof HTMLElement && target.dataset.standsFor;
  return (id && findNode(id)) || target;
}

function getCurrentIds(state: RootState, target: Element) {
  const heldId = getViewport()?.contains(target) ? findHolder(target)?.dataset.elementId : undefined;
  return heldId ? [heldId] : getSelectedElementIds(state).toArray();
}

/** Leaves the key to the browser wherever the board has no use for it. */
export const stepThroughElements =
  (event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const { shiftKey: isBack } = event;
    const target = getMeantNode(event.target);
    const isOnBoard = isPageItself(target) || (target instanceof Element && getViewport()?.contains(target));
    if (!isOnBoard || !activePopupSelector(state).isEmpty()) return;

    const control = findNextControl(target as Element, isBack);
    if (control && control !== findHolder(target as Element)) {
      event.preventDefault();
      return control.focus();
    }

    const order = getTabOrder(state);
    const current = new Set(getCurrentIds(state, target as Element));
    const index = isBack ? order.findIndex((id) => current.has(id)) : order.findLastIndex((id) => current.has(id));
    if (index < 0) return;

    const ahead = isBack ? order.slice(0, index).reverse() : order.slice(index + 1);
    const next = ahead.find((id) => !getRemoteHolderId(state, id));
    if (!next) return leaveBoard(isBack ? 'start' : 'end');
    event.preventDefault();
    dispatch(focusElement(next));
  };
