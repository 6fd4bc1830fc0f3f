import { getUserExperiments } from '#common/users/utils/userPropertyUtils.ts';
import { getCurrentBoardId, getCurrentVisibleBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../element/selection/selectedElementsSelector.ts';
import { getCurrentUser } from '../user/currentUserSelector.ts';
import type { AppMiddleware, RootState } from './storeTypes.ts';

function printUsefulDetails(state: RootState) {
  const user = getCurrentUser(state);
  console.info('Current user', {
    ID: user.get('_id'),
    Email: user.get('email'),
    'Root board ID': user.get('rootBoardId'),
    Experiments: getUserExperiments(user),
  });
  console.info('Current board', {
    'Board ID': getCurrentBoardId(state),
    'Visible board ID': getCurrentVisibleBoardId(state),
  });
  console.info('Selected elements', {
    'Selected element IDs': getSelectedElementIds(state).join(', '),
    'Editing element ID': getCurrentlyEditingId(state),
  });
}

/** Offers a store in the developers' console, as `_<prefix>dispatch` and `_<prefix>state`. The main store has no prefix. */
export const addStateToWindowMiddleware =
  (prefix = ''): AppMiddleware =>
  ({ dispatch, getState }) => {
    const exposeState = () => Object.assign(globalThis, { [`_${prefix}state`]: getState() });

    exposeState();
    Object.assign(globalThis, { [`_${prefix}dispatch`]: dispatch });
    if (!prefix) Object.assign(globalThis, { _qv_details: () => printUsefulDetails(getState()) });

    return (next) => (action) => {
      const result = next(action);
      exposeState();
      return result;
    };
  };
