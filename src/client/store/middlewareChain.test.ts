import { UnsecuredJWT } from 'jose';
import { expect, it } from 'vitest';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import { createBatchAction, createBatchActionMetadata } from '#common/actions/batchActions.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import { ELEMENT_CREATE, ELEMENT_DIFF_UPDATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { RichText } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { createVersionId } from '#common/elements/utils/elementVersionUtils.ts';
import { getClientId } from '#common/uid/idValidator.ts';
import { getSessionId } from '../device/deviceSessionService.ts';
import { getNewElementId } from '../element/actions/elementIdActions.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { VISIBLE_CONNECTION_STATUS_CHANGED } from '../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { setPermissionToken } from '../utils/permissions/permissionsActions.ts';
import { fetchedAsyncResource } from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { getSavedState } from '../utils/socket/saveCheck.ts';
import { SOCKET_SAVE_CHECK } from '../utils/socket/socketConstants.ts';
import { selectCanUndo } from '../utils/undoRedo/undoRedoSelector.ts';
import { configureStore } from './configureStore.ts';
import { createAppStore } from './createAppStore.ts';
import { getMiddleware } from './getMiddleware.ts';

const token = new UnsecuredJWT({ permissionId: 'link', aclId: 'p_link', boardId: 'board' }).encode();
const state = stateAfter(
  setCurrentUser({ _id: 'ann', clientId: 'abcdef' }),
  setPermissionToken({ token }),
  loadTestElements({ id: 'note', meta: { versionId: 'server-7' } }),
  fetchedAsyncResource('elements', ['note'], { fetchedTime: Date.now() }),
);

const version = (counter: number) => createVersionId(getSessionId(), counter);
const rename = (id: string) => ({ type: ELEMENT_UPDATE, updates: [{ id, changes: { title: 'New' } }], sync: true });

/** Actions of the chain itself, about the connection. */
const ADDED_TYPES: string[] = [VISIBLE_CONNECTION_STATUS_CHANGED, SOCKET_SAVE_CHECK];

/** What comes out at the end of the chain. */
function passChain<A extends Action>(action: A) {
  const passed: AppAction[] = [];
  createAppStore([...getMiddleware(), () => () => (last) => passed.push(last)], state).dispatch(action);
  return passed.filter(({ type }) => !ADDED_TYPES.includes(type));
}

it('stamps user, tokens and versions on a copy, and versions only where a text changes', () => {
  const resize = { id: 'note', changes: { width: 20 } };
  const action = { ...rename('note'), updates: [...rename('note').updates, resize] };
  const before = structuredClone(action);

  expect(passChain(action)).toEqual([
    {
      ...action,
      transactionId: expect.any(Number),
      undoRedoAction: expect.anything(),
      recalculateChannels: false,
      user: { _id: 'ann' },
      tokens: [token],
      updates: [
        {
          ...action.updates[0],
          meta: { modifiedVersionId: 'server-7', versionId: version(8) },
        },
        resize,
      ],
    },
  ]);
  expect(action).toEqual(before);
});

it('stamps a text difference too', () => {
  const [passed] = passChain({ type: ELEMENT_DIFF_UPDATE, id: 'note', changes: { textContent: {} }, sync: true });
  expect(passed).toMatchObject({ tokens: [token], meta: { versionId: version(8) } });
});

it('gives tokens to a batch that is sent for its members, and judges them all by the state before it', () => {
  const create = { type: ELEMENT_CREATE, id: 'new', elementType: 'CARD', location: onCanvas('board'), sync: true };
  const [passed] = passChain(createBatchAction({ actions: [create, createBatchAction({ actions: [rename('new')] })] }));

  expect(passed).toMatchObject({
    tokens: [token],
    payload: [
      { user: { _id: 'ann' }, meta: { versionId: version(1) } },
      {
        payload: [
          { user: { _id: 'ann' }, updates: [{ meta: { modifiedVersionId: undefined, versionId: version(2) } }] },
        ],
      },
    ],
  });
});

it('says of each text in a batch from which one it was made', () => {
  const [one, two] = ['One', 'Two'].map(convertSimpleStringToTiptapContent);
  const write = (textContent: RichText) => ({ ...rename('note'), updates: [{ id: 'note', changes: { textContent } }] });
  const [passed] = passChain(createBatchAction({ actions: [write(one), write(two)] }));
  const fromOne = getTextBases({ textContent: two }, () => one);
  expect(passed).toMatchObject({
    payload: [{ updates: [{ textBases: { textContent: null } }] }, { updates: [{ textBases: fromOne }] }],
  });
});

it("leaves other people's actions as they are", () => {
  const action = { ...rename('note'), remote: true };
  expect(passChain(action)[0]).toBe(action);
});

it.each([{ sync: true, isUndo: true }, { isRedo: true }, { remote: true, mainProcess: true }])(
  'splits a marked batch with %j into members that say the same',
  (flags) => {
    const actions = [{ type: 'A' }, createBatchActionMetadata([ELEMENT_UPDATE]), rename('note'), { type: 'B' }];
    expect(passChain(createBatchAction({ actions, ...flags }))).toMatchObject([
      { type: 'A', ...flags },
      { type: 'B', ...flags },
    ]);
  },
);

it('passes a batch whole when its marker lists nothing', () => {
  const batch = createBatchAction({ actions: [createBatchActionMetadata([]), { type: 'A' }] });
  expect(passChain(batch)).toMatchObject([{ type: batch.type }]);
});

it('starts from a snapshot with a client id of its own, so that no two tabs make the same element id', () => {
  const tabs = [configureStore(state), configureStore(state)];
  expect(tabs.map(({ getState }) => getCurrentUserId(getState()))).toEqual(['ann', 'ann']);
  const clientIds = tabs.map(({ dispatch }) => getClientId(dispatch(getNewElementId())));
  expect(new Set(['abcdef', ...clientIds]).size).toBe(3);
});

it('knows what the service lacks also after another device of the user has signed out', () => {
  const { dispatch, getState } = createAppStore(getMiddleware(), state);
  dispatch(rename('note'));
  dispatch({ type: LOGOUT, userId: 'ann', deviceId: 'other', remote: true });
  const getNoteTitle = (from: typeof state) => getTitle(getElements(from).get('note'));
  expect([getNoteTitle(getState()), getNoteTitle(getSavedState(getState))]).toEqual(['New', undefined]);
});

it('offers no step of an earlier run for undo', () => {
  const earlierRun = createAppStore(getMiddleware(), state);
  earlierRun.dispatch(rename('note'));
  expect(selectCanUndo(earlierRun.getState())).toBe(true);
  expect(selectCanUndo(configureStore(earlierRun.getState()).getState())).toBe(false);
});
