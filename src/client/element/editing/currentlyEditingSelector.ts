import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElement, getElements } from '../selectors/elementSelector.ts';

export const getCurrentlyEditingState = (state: RootState) => state.get('app').get('currentlyEditing');

export const getCurrentlyEditingId = (state: RootState) => getCurrentlyEditingState(state).get('id');
export const getCurrentlyEditingEditorKey = (state: RootState) => getCurrentlyEditingState(state).get('editorKey');
export const getCurrentlyEditingEditorId = (state: RootState) => getCurrentlyEditingState(state).get('editorId');
export const isCurrentlyEditing = (state: RootState) => Boolean(getCurrentlyEditingId(state));

export const getCurrentlyEditingEditorIdForElement = (elementId: string) => (state: RootState) =>
  getCurrentlyEditingId(state) === elementId ? (getCurrentlyEditingEditorId(state) ?? null) : null;

export const getIsCurrentlyEditingThisElement = (
  state: RootState,
  { elementId, editorKey }: { elementId: string; editorKey?: string },
) => getCurrentlyEditingId(state) === elementId && getCurrentlyEditingEditorKey(state) === editorKey;

/** What somebody has taken away while it was being edited here, until the user turns to something else. */
export const getTakenId = (state: RootState) => getCurrentlyEditingState(state).get('takenId');

/** The user who has taken over the element while it was being edited here. */
export const getEditTakerId = (state: RootState, elementId: string) =>
  getTakenId(state) === elementId ? (getCurrentlyEditingState(state).get('takenBy') ?? undefined) : undefined;

export const getCurrentlyEditingElement = (state: RootState) =>
  getElement(getElements(state), getCurrentlyEditingId(state));

export const getCurrentlyEditingElementParent = (state: RootState) =>
  getElement(getElements(state), getParentId(getCurrentlyEditingElement(state)));
