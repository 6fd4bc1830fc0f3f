import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';

/** The action without what the chain has written on it, which a repeat gets anew. A selection is not repeated. */
export function createRedoAction(action: AppAction): AppAction | undefined {
  const { user, tokens, batched, transactionId, ...repeat } = action;
  return action.type === ELEMENTS_SELECTED ? undefined : repeat;
}
