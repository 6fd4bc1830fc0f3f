import { getUserExperiments } from '#common/users/utils/userPropertyUtils.ts';
import { getCurrentBoardId, getCurrentVisibleBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import {
  getCurrentlyEditingEditorId,
  getCurrentlyEditingEditorKey,
  getCurrentlyEditingId,
} from '../../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../../element/selection/selectedElementsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { logDebugData } from './logUtils.ts';

export function printUsefulDetails(state: RootState) {
  const user = getCurrentUser(state);
  const sections = {
    'Current user': {
      ID: user.get('_id'),
      Email: user.get('email'),
      'Root board ID': user.get('rootBoardId'),
      Experiments: getUserExperiments(user)
        .map((id) => `\n\t\t\t\t${id}`)
        .join(''),
    },
    'Current board': { 'Board ID': getCurrentBoardId(state), 'Visible board ID': getCurrentVisibleBoardId(state) },
    'Selected elements': {
      'Selected element IDs': getSelectedElementIds(state).join(', '),
      'Editing element ID': getCurrentlyEditingId(state),
      'Editing editor ID': getCurrentlyEditingEditorId(state),
      'Editing editor key': getCurrentlyEditingEditorKey(state),
    },
  };
  logDebugData(Object.entries(sections).map(([title, values]) => ({ title, entries: Object.entries(values) })));
}
