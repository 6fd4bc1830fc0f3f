import { uniqBy } from 'es-toolkit';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { getListKey, getPlacings } from '#common/elements/elementActionKinds.ts';
import type { ElementDeleteAction, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DELETE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { getElementType, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../permissions/permissionsSelector.ts';
import { getEditedElementIds } from '../socket/editedElementIds.ts';

/** Where rights are needed, and for what kind of element or update. */
function listNeeds(state: RootState, action: AppAction): { elementId: string; kind?: string }[] {
  const elements = getElements(state);
  const kindOf = (id: string) => getElementType(elements.get(id));
  if (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE))
    return action.updates.map(({ id, cloneId, updateType }) => ({
      elementId: cloneId ?? id,
      kind: updateType ?? kindOf(id),
    }));

  const placings = isAction<ElementDeleteAction>(action, ELEMENT_DELETE) ? [action] : getPlacings(action);
  if (placings.length === 0) return getEditedElementIds(action).map((id) => ({ elementId: id, kind: kindOf(id) }));
  return placings.flatMap(({ id, location, elementType = kindOf(id) }) =>
    [location.parentId, getParentId(elements.get(id)) ?? location.parentId].map((elementId) => ({
      elementId,
      kind: elementType,
    })),
  );
}

/**
 * Whether the user may still make a change. The right to a board may have ended since the change was first made.
 * What is not there yet is made by an earlier change of the same step.
 */
function mayReplay(state: RootState, action: AppAction) {
  const needs = flattenBatch(action).flatMap((member) => listNeeds(state, member));
  // A thousand moved notes need the right to one board.
  return uniqBy(needs, ({ elementId, kind }) => `${elementId} ${kind}`)
    .filter(({ elementId }) => getElements(state).has(elementId))
    .every(({ elementId, kind }) =>
      validateElementTypeEditPermission(getElementPermissions(state, { elementId }), kind),
    );
}

/**
 * The action without the elements that the user may no longer change: somebody may have taken one of many out of reach.
 * Nothing for what is done whole or not at all.
 */
export function withoutForbidden(state: RootState, action: Action): Action | undefined {
  if (mayReplay(state, action)) return action;
  const key = getListKey(action);
  if (!key) return undefined;
  const only = (entries: unknown[]): Action => ({ ...action, [key]: entries });
  const entries = (action as Action & Record<string, unknown[]>)[key];
  return only(entries.filter((entry) => mayReplay(state, only([entry]))));
}
