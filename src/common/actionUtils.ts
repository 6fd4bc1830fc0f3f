import type { Action, ActionFlags } from './actions/actionTypes.ts';

/**
 * Narrows an action to the record that belongs to the given types:
 * `if (isAction<ElementCreateAction>(action, ELEMENT_CREATE)) focus(action.id)`.
 */
export const isAction = <A extends Action = never>(
  action: Action,
  ...types: NoInfer<A>['type'][]
): action is A & ActionFlags => types.includes(action.type);

export const getUserIdFromAction = (action: Pick<ActionFlags, 'user' | 'userId'>) => action.user?._id || action.userId;
