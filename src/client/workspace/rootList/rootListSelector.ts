import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getSelectedElements } from '../../element/selection/selectedElementsSelector.ts';
import { getCurrentFocus } from '../../focus/focusSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { WORKSPACE_SECTIONS } from '../workspaceConstants.ts';

/** The popups that list one of the user's root boards. */
const ROOT_LIST_POPUPS = [
  [PopupId.QUICK_NOTES, 'quickNotesRootId'],
  [PopupId.ARCHIVE, 'archiveRootId'],
  [PopupId.SHARED_WITH_YOU, 'sharedRootId'],
] as const;

/** The root board in whose popup the user is working, if any. */
export function getFocusedRootListId(state: RootState) {
  if (getCurrentFocus(state) !== WORKSPACE_SECTIONS.QUICK_NOTES) return undefined;
  if (getSelectedElements(state).some(isElementOnCanvas)) return undefined;

  const [, field] = ROOT_LIST_POPUPS.find(([popupId]) => activePopupSelector(state).has(popupId)) ?? [];
  return field && getCurrentUser(state).get(field);
}
