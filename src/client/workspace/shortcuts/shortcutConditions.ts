import { activeModalIdSelector } from '../../components/modal/modalSelector.ts';
import { isModalHoldingFocus } from '../../components/modal/useModalFocus.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getCurrentModalElementId } from '../../element/modal/elementModalCommonSelector.ts';
import { getSelectedElementIds } from '../../element/selection/selectedElementsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

/** Notices and most route modals leave no mark in the store, but they hold the focus. */
export const withoutModal = (state: RootState, { target }: Pick<Event, 'target'>) =>
  !activeModalIdSelector(state) &&
  !getCurrentModalElementId(state) &&
  !isModalHoldingFocus() &&
  !(target instanceof Element && target.closest('[aria-modal="true"]'));

/** In a popup the keys act at most on the elements that it lists, never on what lies behind it. */
export function offPopups(state: RootState, { target }: Pick<Event, 'target'>) {
  const popup = target instanceof Element && target.closest('.OutsideClickManager');
  const ids = getSelectedElementIds(state);
  return !popup || (ids.size > 0 && ids.every((id) => !!popup.querySelector(`[data-element-id="${id}"]`)));
}

/** A key meant for an editor that has not got the focus yet must not act on its element. */
export const onBoard = (state: RootState, event: Pick<Event, 'target'>) =>
  withoutModal(state, event) && offPopups(state, event) && !isCurrentlyEditing(state);

/** Return and Space press the control that has the focus. */
export const offControls = (state: RootState, { target }: Event) =>
  !isCurrentlyEditing(state) && !(target instanceof Element && target.closest('button, a[href], [role="button"]'));

export const onBoardOffControls = (state: RootState, event: Event) =>
  onBoard(state, event) && offControls(state, event);
