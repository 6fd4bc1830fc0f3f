import { isEqual, mapValues } from 'es-toolkit';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { CLONE_PROPERTIES } from '#common/elements/utils/elementCopyUtils.ts';
import { getContentField, getHasClones } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard } from '#common/elements/utils/elementTypeUtils.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { sendFeatureEvent } from '../../analytics/analyticsGateway.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { convertToClone } from '../actions/elementCopyActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getDuplicateOriginalIdSelector } from '../duplicate/elementDuplicateSelector.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { shouldShowFeatureSuggestion } from '../feature/elementFeatureUtils.ts';
import { getElements } from '../selectors/elementSelector.ts';

/** The note with which a fresh copy can be kept in sync. Nothing once that would lose a text, or would be refused. */
export function getSuggestedOriginalId(state: RootState, elementId: string) {
  const originalId = getDuplicateOriginalIdSelector(state, { elementId });
  if (!originalId) return undefined;

  const copy = getElements(state).get(elementId);
  const isSuggested =
    shouldShowFeatureSuggestion(ELEMENT_FEATURES.CLONE, copy) &&
    !getHasClones(copy) &&
    isCard(getElements(state).get(originalId)) &&
    canSave(getElementPermissions(state, { elementId: originalId })) &&
    isEqual(getHandWork(copy), getHandWork(getElements(state).get(originalId)));
  return isSuggested ? originalId : undefined;
}

/** The copy's own values, with null where it has none: a value that a clone lacks would follow its original's. */
const getOwnValues = (element: MaybeElement): ElementChanges =>
  mapValues(CLONE_PROPERTIES, (_isOwn, key) => getContentField(element, key) ?? null) as ElementChanges;

/** Makes a copy a clone in one undo step. */
export const convertDuplicateToClone =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const originalElementId = getSuggestedOriginalId(state, id);
    if (!originalElementId) return;

    const transactionId = getGestureTransactionId(state);
    const copy = getElements(state).get(id);
    const changes = {
      ...getOwnValues(copy),
      [ELEMENT_FEATURES.CLONE]: { enabled: true, suggestionAck: true },
    };
    dispatch(updateElement({ id, changes, transactionId }));
    dispatch(convertToClone({ id, originalElementId, knownWork: getHandWork(copy), transactionId }));
    sendFeatureEvent('Edited element', 'CLONE');
  };

export const dismissCloneSuggestion = (id: string) =>
  updateElement({ id, changes: { [ELEMENT_FEATURES.CLONE]: { suggestionAck: true } } });
