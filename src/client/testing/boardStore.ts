import { compact, omit } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { getSelectedElementIds } from '../element/selection/selectedElementsSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { getStages } from '../store/getMiddleware.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { loadTestElements } from './elementActions.ts';
import { stateAfter } from './stateAfter.ts';

// Once, so that a test can register views of its own.
initialiseElementTypes();

/** These would reach out of the store, or move elements by themselves. */
const OMITTED_STAGES = [
  'preparation',
  'collisions',
  'address',
  'observers',
  'service',
  'application',
  'records',
] as const;

/**
 * A store with undo, in which the user "ada" has "board" open, and nothing makes way by itself. `dispatched` lists what
 * reached the reducers.
 */
export function createBoardStore(...elements: Partial<QVElement>[]) {
  const dispatched: AppAction[] = [];
  const note: AppMiddleware = () => (next) => (action) => {
    dispatched.push(action);
    return next(action);
  };
  // They stay in the window's own order, which the tests of boards depend on.
  const stages = omit(getStages(), OMITTED_STAGES);
  const board = {
    id: 'board',
    elementType: 'BOARD',
    location: undefined,
    acl: { ada: PERMISSION_VALUES.OWNER },
  } as const;
  const store = createAppStore(
    [...compact(Object.values(stages).flat()), note],
    stateAfter(
      setCurrentUser({ _id: 'ada', clientId: '00000a' }),
      loadTestElements(board, ...elements),
      currentBoardIdSet({ boardId: 'board' }),
    ),
  );
  return {
    ...store,
    dispatched,
    element: (id: string) => getElements(store.getState()).get(id),
    selectedIds: () => getSelectedElementIds(store.getState()).toArray(),
  };
}
