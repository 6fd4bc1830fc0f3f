import { afterEach, expect, it, vi } from 'vitest';
import type { BridgeAction, DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { removeCurrentUserToken, setCurrentUserToken } from '../auth/authService.ts';
import { openErrorModal } from '../components/error/errorModalActions.ts';
import { getActiveErrorNoticeId } from '../components/error/errorNoticeSelector.ts';
import { getBoardResource } from '../element/board/boardSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { getClientIdSelector } from '../user/clientDataSelector.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import {
  fetchedAsyncResource,
  fetchingAsyncResource,
} from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { configureStore } from './configureStore.ts';
import { createAppStore } from './createAppStore.ts';
import { getStateForWindow } from './shellState.ts';
import type { RootState } from './storeTypes.ts';

const throughJson = (value: unknown) => JSON.parse(JSON.stringify(value));

const shellState = stateAfter(
  setCurrentUser({ _id: 'ann', clientId: 'abcdef' }),
  loadTestElements({ id: 'note', content: { textContent: { type: 'doc', content: [] } } }),
  fetchedAsyncResource(AsyncResourceType.boards, ['home'], {}),
  fetchingAsyncResource(AsyncResourceType.boards, ['home', 'other']),
);

function openWindow(state = shellState, snapshot?: RootState) {
  const sent: BridgeAction[] = [];
  const registerRemoteListener = vi.fn<DesktopIntegration['registerRemoteListener']>();
  vi.stubGlobal('desktopIntegration', {
    requestStateSync: () => throughJson(getStateForWindow(state)),
    requestSessionIdSync: () => 'qsid-test',
    sendClientAction: (action: BridgeAction) => sent.push(throughJson(action)),
    registerRemoteListener,
    setQvToken() {},
  });
  const store = configureStore(snapshot);
  return { store, sent, receive: (action: BridgeAction) => registerRemoteListener.mock.lastCall?.[0](null, action) };
}

afterEach(() => {
  removeCurrentUserToken();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("takes over the shell's values in the form that they had, but no request that is still open", () => {
  setCurrentUserToken('token');
  const state = openWindow().store.getState();

  expect(getElements(state)).toStrictEqual(getElements(shellState));
  for (const slice of ['currentUser', 'clientData', 'socketConnection', 'boardSummaries'] as const) {
    expect(state.get('app').get(slice)).toEqual(shellState.get('app').get(slice));
  }
  expect(state.get('asyncResources').boards).toMatchObject({ home: { fetched: true, fetching: false } });
  expect(getBoardResource(state, 'other')).toBeUndefined();
});

it('opens from its own snapshot when the shell has just started, and hands the shell what it lacks', () => {
  setCurrentUserToken('token');
  const { store, sent } = openWindow(stateAfter(), shellState);
  const shell = createAppStore([], stateAfter());
  shell.dispatch(sent[0] as BridgeAction);

  expect(getElements(shell.getState())).toStrictEqual(getElements(shellState));
  const [clientId, shellsClientId] = [store, shell].map(({ getState }) => getClientIdSelector(getState()));
  expect([getCurrentUserId(shell.getState()), shellsClientId]).toEqual(['ann', clientId]);
  expect(openWindow(shellState, stateAfter()).sent[0]?.type).not.toBe(sent[0]?.type);
});

it.each([
  ['ACTION_FAILURE', undefined],
  ['INSUFFICIENT_STORAGE', 'INSUFFICIENT_STORAGE'],
])('after a reload under the notice %s, shows %s', (noticeId, shown) => {
  const { store } = openWindow(stateAfter(openErrorModal(noticeId)));
  expect(getActiveErrorNoticeId(store.getState())).toBe(shown);
});

it('starts as a guest when it has no token, whoever the shell holds', () => {
  expect(getCurrentUserIsGuest(openWindow().store.getState())).toBe(true);
});

it("hands its own actions to the shell once, and none of the shell's back", () => {
  const { store, sent, receive } = openWindow();
  store.dispatch((dispatch) => dispatch({ type: 'OWN' }));
  receive({ ...loadTestElements({ id: 'other' }), mainProcess: true });

  expect(sent.map(({ type }) => type)).toEqual([
    'VISIBLE_CONNECTION_STATUS_CHANGED',
    'ELECTRON_STORE_REHYDRATED',
    'OWN',
  ]);
  expect(getElements(store.getState()).has('other')).toBe(true);
});

it.each([
  ['has passed its own edit on the bridge', 0, 'Own'],
  ['came after its own edit', 1, 'Remote'],
])('ends with what the shell holds when a remote edit %s', (_name, editsSeenByShell, title) => {
  const { store, receive } = openWindow();
  const rename = (title: string) => ({ type: 'ELEMENT_UPDATE', updates: [{ id: 'note', changes: { title } }] });
  store.dispatch(rename('Own'));
  receive({ ...rename('Remote'), remote: true, mainProcess: true, editsSeenByShell });

  expect(getElements(store.getState()).getIn(['note', 'content', 'title'])).toBe(title);
});

it('tells the user of an edit that cannot reach the shell', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { store, sent } = openWindow();
  store.dispatch({ type: 'EDIT', sync: true, notJson: 1n });

  expect(JSON.stringify(sent)).toContain('ACTION_FAILURE');
});
