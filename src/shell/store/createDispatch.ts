import type { AppStore } from '#client/store/createAppStore.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';

/** For the actions that the shell makes on its own behalf. */
export const createDispatch =
  (store: Pick<AppStore, 'dispatch'>) =>
  <Action extends AppAction>(action: Action) =>
    store.dispatch({ ...action, mainProcess: true });

export type ShellDispatch = ReturnType<typeof createDispatch>;
