import { isConvertible } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { isElementConversionPostponed } from '#common/elements/utils/elementPropertyUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import { getCurrentlyEditingElement } from '../../element/editing/currentlyEditingSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';

/** A guest has no list of switches, and gets the usual editor. */
function selectIsTiptapConversionEnabledForCurrentUser(state: RootState) {
  const user = getCurrentUser(state);
  return isFeatureEnabledForUser(ExperimentId.tiptapConversion, user, !user.get('experiments'));
}

/** Asked when a text's editing starts. One that was saved as nodes once opens in the node editor for everybody. */
export const shouldUseTiptapEditor = (state: RootState, stored: unknown) =>
  isTiptapContent(stored) ||
  (selectIsTiptapConversionEnabledForCurrentUser(state) &&
    !isElementConversionPostponed(getCurrentlyEditingElement(state)) &&
    isConvertible(stored));
