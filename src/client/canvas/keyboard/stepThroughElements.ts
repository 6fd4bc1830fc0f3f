// Tab goes from element to element, as it goes from button to button. Only one of them is ever a stop of the page's own
// order, so a large board costs no more than a small one, and Escape leaves it at once.
import { compact } from 'es-toolkit';
import { getElementDisplayName } from '#common/elements/elementRegistry.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import { isReadOnly } from '#common/permissions/permissionUtil.ts';
import { truncate } from '#common/utils/stringUtil.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId, isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds, getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { setFocusSection } from '../../focus/focusActions.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { getRemoteHolderId } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { isPageItself } from '../../utils/keyboard/keyBindings.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { WORKSPACE_SECTIONS } from '../../workspace/workspaceConstants.ts';
import { revealOnCanvas } from '../scroll/revealOnCanvas.ts';
import { CANVAS_VIEWPORT_ID } from '../utils/canvasConstants.ts';
import { getInboxTabOrder, getTabOrder } from './elementTabOrder.ts';
import { getSpokenText } from './spokenText.ts';

export type BoardEdge = 'start' | 'end';

/** Far elements come into the page a moment after the canvas has been scrolled to them. */
const MOUNTING_FRAMES = 20;

/** A long note or a full column at the end of a line is only named. */
const MAX_END_LENGTH = 60;

/** The stops inside an element. A text that Enter edits needs no stop of its own. */
const CONTROLS = 'a[href], button:not(:disabled), input, select, textarea, [tabindex="0"]:not(.text)';

/** Each has edges, between which the key goes from element to element. */
const SURFACES = `#${CANVAS_VIEWPORT_ID}, .InboxScrollableList`;

const findSurface = (node: Element | null | undefined) => node?.closest<HTMLElement>(SURFACES);
const isInbox = (surface: Element) => surface.id !== CANVAS_VIEWPORT_ID;
const getOrder = (state: RootState, isInInbox: boolean) => (isInInbox ? getInboxTabOrder : getTabOrder)(state);

const findNode = (id: string) =>
  document.querySelector<HTMLElement>(`:is(${SURFACES}) [data-element-id="${id}"]`) ?? undefined;
const findHolder = (node: Element) => node.closest<HTMLElement>('[data-element-id]');

let isLeaving = false;

/** The element that had the focus last. The state of then knows its neighbours. */
let lastStop: { id: string; state: RootState; isInInbox: boolean } | undefined;

/** What has been clicked since then, such as a tick box. The browser goes on from there. */
let clickedSince: EventTarget | null = null;
const noteClick = ({ target }: Event) => {
  clickedSince = target;
};

/** Puts the focus on the edge, from where the browser goes on to what stands before or after the board. */
function leaveBoard(edge: BoardEdge, surface = findSurface(document.activeElement)) {
  isLeaving = true;
  surface?.querySelector<HTMLElement>(`.BoardEdge.${edge}`)?.focus({ preventScroll: true });
  isLeaving = false;
}

/** Notes where the focus is, and answers how the element is read out: a line with what it joins. */
function stopAt(state: RootState, id: string, node: HTMLElement) {
  const surface = findSurface(node);
  if (surface) lastStop = { id, state, isInInbox: isInbox(surface) };
  clickedSince = null;
  // Added again, it is still called once.
  document.addEventListener('pointerdown', noteClick, { capture: true });
  const element = getElements(state).get(id);
  const name = getElementDisplayName(getElementType(element)) ?? 'Element';
  const ends = element ? compact(getConnectingElementIds([element]).map(findNode)) : [];
  const endTexts = ends.map((end) => truncate(getSpokenText(end), MAX_END_LENGTH));
  const text = compact([getSpokenText(node), ...endTexts]).join(', ');
  return text ? `${name}: ${text}` : name;
}

/** A field that has the focus in place of an element is read out as the element is, and Tab goes on from there. */
export const standInFor =
  (id: string, field: HTMLElement): AppThunk =>
  (_dispatch, getState) => {
    const node = findNode(id);
    if (!node) return;
    field.ariaLabel = stopAt(getState(), id, node);
    field.dataset.standsFor = id;
  };

/** Gives the focus to an element, which can take it, and is announced, only for as long as it has it. */
function focusElementNode(state: RootState, id: string, node: HTMLElement) {
  const attributes = { tabindex: '-1', role: 'group', 'aria-label': stopAt(state, id, node) };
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
    const isWritable = !isReadOnly(getCurrentBoardPermissions(getState()));
    // What somebody else holds can be read, and taken over by the button in it. Several people can write in a thread.
    const isFree = isCommentThread(elements.get(id)) || !getRemoteHolderId(getState(), id);
    const isSelectable = (isWritable || isBoardLike(elements.get(id))) && isFree;
    dispatch(selectOnlyElements({ ids: isSelectable ? [id] : [] }));
    if (canvasId) dispatch(revealOnCanvas([canvasId]));
    else document.getElementById(getDomElementId(id))?.scrollIntoView({ block: 'nearest' });
    dispatch(setFocusSection(canvasId ? WORKSPACE_SECTIONS.CANVAS : WORKSPACE_SECTIONS.INBOX));
    dispatch(focusOnceMounted(id));
  };

const focusOnceMounted =
  (id: string, framesLeft = MOUNTING_FRAMES): AppThunk =>
  (dispatch, getState) => {
    const node = findNode(id);
    if (node) focusElementNode(getState(), id, node);
    else if (framesLeft > 0) requestAnimationFrame(() => dispatch(focusOnceMounted(id, framesLeft - 1)));
  };

/**
 * Leads the focus from an element, or from the edge after Escape, to the one that a key has selected in its place, such as
 * a copy: what is read out is then what the next key acts on.
 */
export const followSelection = (): AppThunk => (dispatch, getState) => {
  const ids = getSelectedElementIds(getState());
  const focused = getMeantNode(document.activeElement);
  const isOnBoard = focused instanceof HTMLElement && focused.matches('[data-element-id], .BoardEdge');
  const id = ids.first();
  if (id && isOnBoard && !ids.includes(focused.dataset.elementId ?? '')) dispatch(focusOnceMounted(id));
};

/**
 * A text or a menu that a key closes would leave the focus nowhere. It goes back to the selected element, or else to the one
 * that was open: an export lets go of it.
 */
export const returnFocusToElement =
  (openId?: string): AppThunk =>
  (dispatch, getState) => {
    requestAnimationFrame(() => {
      if (!isPageItself(document.activeElement) || isCurrentlyEditing(getState())) return;
      const id = getSingleSelectedElementId(getState());
      const node = id && findNode(id);
      if (node) focusElementNode(getState(), id, node);
      else if (openId && !id && findNode(openId)) dispatch(focusElement(openId));
    });
  };

/** The text that is being edited, if its editor is there. It takes over the typing buffer when it gets the focus. */
export function findEditedText(state: RootState) {
  const id = getCurrentlyEditingId(state);
  return id ? findNode(id)?.querySelector<HTMLElement>('.ProseMirror[contenteditable="true"]') : undefined;
}

/** Gives the focus back to the text that is being edited, or else to the selected element. */
export const returnFocusToSelection = (): AppThunk => (dispatch, getState) => {
  const editedId = getCurrentlyEditingId(getState());
  const text = editedId && findNode(editedId)?.querySelector<HTMLElement>('[contenteditable="true"], textarea, input');
  const id = getSelectedElementIds(getState()).first();
  if (text) text.focus({ preventScroll: true });
  else if (id) dispatch(focusOnceMounted(id));
};

/** Takes the focus that comes to an edge of the board from outside. */
export const enterBoard =
  (edge: BoardEdge, isInInbox: boolean): AppThunk =>
  (dispatch, getState) => {
    const id = getOrder(getState(), isInInbox).at(edge === 'start' ? 0 : -1);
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
export function getMeantNode(target: EventTarget | null) {
  const id = target instanceof HTMLElement && target.dataset.standsFor;
  return (id && findNode(id)) || target;
}

function getCurrentIds(state: RootState, target: Element) {
  const heldId = findSurface(target) ? findHolder(target)?.dataset.elementId : undefined;
  return heldId ? [heldId] : getSelectedElementIds(state).toArray();
}

const getAhead = (order: readonly string[], index: number, isBack: boolean) =>
  isBack ? order.slice(0, index).reverse() : order.slice(index + 1);

/**
 * Where the focus has been lost, the key goes on with the element that had it last. If that has been deleted, the next one
 * takes its place, or at the end the one before; after a visit to a board, its tile does.
 */
function findNextOfLost(state: RootState, isBack: boolean) {
  if (!lastStop) return undefined;
  const present = new Set([...getTabOrder(state), ...(getIsInboxOpen(state) ? getInboxTabOrder(state) : [])]);
  const isInElement = clickedSince instanceof Element && findHolder(clickedSince)?.isConnected;
  if (isInElement || (clickedSince && present.has(lastStop.id))) return undefined;
  const order = getOrder(lastStop.state, lastStop.isInInbox);
  const index = order.indexOf(lastStop.id);
  const nearest = [lastStop.id, ...getAhead(order, index, isBack), ...getAhead(order, index, !isBack)];
  return [...nearest, getCurrentBoardId(lastStop.state)].find((id) => id && present.has(id));
}

/** Escape puts the focus on an edge. From there, the key leads back to the element that it has left. */
const findLeft = (target: Element, order: readonly string[], isBack: boolean) =>
  order.find((id) => id === lastStop?.id && target.matches(`.BoardEdge.${isBack ? 'end' : 'start'}`));

/** Leaves the key to the browser wherever the board has no use for it. */
export const stepThroughElements =
  (event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const { shiftKey: isBack } = event;
    const target = getMeantNode(event.target);
    const selectedId = getSelectedElementIds(state).first();
    const selectedNode = selectedId ? findNode(selectedId) : undefined;
    const surface = isPageItself(target)
      ? (findSurface(selectedNode) ?? document.getElementById(CANVAS_VIEWPORT_ID))
      : target instanceof Element && findSurface(target);
    // From a card that is behind an open popup the key goes on: the popup gives way. One that it lists keeps it open.
    if (!surface || (isPageItself(target) && !selectedNode && !activePopupSelector(state).isEmpty())) return;

    const control = findNextControl(target as Element, isBack);
    if (control && control !== findHolder(target as Element)) {
      event.preventDefault();
      return control.focus();
    }

    const order = getOrder(state, isInbox(surface));
    const current = new Set(getCurrentIds(state, target as Element));
    const index = isBack ? order.findIndex((id) => current.has(id)) : order.findLastIndex((id) => current.has(id));
    const leftId = index < 0 ? findLeft(target as Element, order, isBack) : undefined;
    if (index < 0 && !leftId && !isPageItself(target)) return;
    const next = leftId ?? (index < 0 ? findNextOfLost(state, isBack) : getAhead(order, index, isBack)[0]);
    if (next) {
      event.preventDefault();
      dispatch(focusElement(next));
    } else if (index >= 0) leaveBoard(isBack ? 'start' : 'end', surface);
  };
