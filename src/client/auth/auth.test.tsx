import { act, render } from '@testing-library/react';
import { useEffect } from 'react';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { closeErrorModal, openErrorModal } from '../components/error/errorModalActions.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { getDeviceId } from '../device/deviceService.ts';
import { attachmentUploadStart } from '../element/attachments/attachmentActions.ts';
import { preCommitComment } from '../element/comment/store/localCommentActions.ts';
import { ANY_BOARD, takeDrafts } from '../element/drafts/keepDraft.ts';
import { hostGlobals } from '../platform/environment.ts';
import { useAreScreensOpen } from '../routing/openScreens.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { getMiddleware } from '../store/getMiddleware.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { http } from '../utils/services/http/http.ts';
import { waitForEditsSaved } from '../utils/socket/saveCheck.ts';
import { lostTextsChanged } from '../utils/socket/socketActions.ts';
import { leaveEndedSession, logout, simpleLogout } from './authLogoutActions.ts';
import { getCurrentUserToken, setCurrentUserToken } from './authService.ts';
import { simpleDecodeJwt } from './authTokenClientUtils.ts';
import { getReturnUrl } from './returnUrl.ts';

vi.mock('../utils/services/http/http.ts');
vi.mock(import('../utils/socket/saveCheck.ts'), async (original) => ({
  ...(await original()),
  waitForEditsSaved: vi.fn(),
}));

afterEach(() => vi.unstubAllGlobals());

function signedInStore() {
  setCurrentUserToken('secret');
  const store = createAppStore(getMiddleware());
  store.dispatch(setCurrentUser({ _id: 'ann' }));
  return store;
}

it("signs out without the service: the person's settings go, the device's stay, and the shell forgets the token", () => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  const store = signedInStore();
  vi.stubGlobal('desktopIntegration', { setQvToken: vi.fn() });
  for (const key of ['quorvine.drawing.color', 'quorvine.theme']) localStorage.setItem(key, 'x');
  sessionStorage.setItem('quorvine.returnState.inbox', 'x');

  store.dispatch(simpleLogout());

  expect(Object.keys(localStorage).sort()).toEqual(['qdid', 'quorvine.theme']);
  expect(sessionStorage.getItem('quorvine.returnState.inbox')).toBeNull();
  expect(hostGlobals.desktopIntegration?.setQvToken).toHaveBeenCalledExactlyOnceWith();
  expect(window.location.pathname).toBe('/login');
});

it.each([
  ['at once when every edit is saved', true, false, 'guest'],
  ['with unsaved edits if the user wants that', false, true, 'guest'],
  ['not otherwise', false, false, 'ann'],
])('logs out %s', async (_name, areSaved, answer, userId) => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  vi.mocked(waitForEditsSaved).mockReturnValue(async () => areSaved);
  vi.stubGlobal('confirm', () => answer);
  const store = signedInStore();
  await store.dispatch(logout());
  expect(getCurrentUserId(store.getState())).toBe(userId);
});

it('lets every open editor save itself before the store starts anew', () => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  const store = signedInStore();
  const savedFor: string[] = [];
  function Editor() {
    useEffect(() => () => void savedFor.push(getCurrentUserId(store.getState())), []);
    return 'Open';
  }
  const Screens = () => useAreScreensOpen() && <Editor />;
  const { container } = render(<Screens />);

  act(() => store.dispatch(simpleLogout()));
  expect([savedFor, container.textContent]).toEqual([['ann'], 'Open']);
});

it.each([
  [
    'a comment that was not sent',
    preCommitComment({ _id: 'thread', text: convertSimpleStringToTiptapContent('Half') }),
  ],
  ['a running upload', attachmentUploadStart('picture', 100)],
])('asks before it throws away %s', async (_name, action) => {
  const confirm = vi.fn(() => false);
  vi.stubGlobal('confirm', confirm);
  const store = signedInStore();
  store.dispatch(loadTestElements({ id: 'thread', elementType: 'COMMENT_THREAD', location: onCanvas('board') }));
  store.dispatch(loadTestElements({ id: 'board', elementType: 'BOARD' }));
  store.dispatch(currentBoardIdSet({ boardId: 'board' }));
  store.dispatch(action);

  await store.dispatch(logout());
  expect([confirm.mock.calls.length, getCurrentUserId(store.getState())]).toEqual([1, 'ann']);
});

const ENDED_ELSEWHERE = { type: LOGOUT, userId: 'ann', remote: true, deviceId: getDeviceId() };

it.each([
  ['at the user’s wish', simpleLogout(), 1],
  ['by the service', ENDED_ELSEWHERE, 1],
  ['before a reload, which is none', { type: LOGOUT, force: true }, 0],
])('takes its push messages from this browser at a sign-out %s, without the service', async (_name, ending, times) => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  const unsubscribe = vi.fn(async () => true);
  const registration = { pushManager: { getSubscription: async () => ({ unsubscribe }) } };
  const value = { getRegistration: async () => registration };
  Object.defineProperty(navigator, 'serviceWorker', { configurable: true, value });
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'serviceWorker'));

  signedInStore().dispatch(ending as AppAction);
  await new Promise((resolve) => setTimeout(resolve));
  expect(unsubscribe).toHaveBeenCalledTimes(times);
});

it.each([
  ['when the session ended elsewhere', ENDED_ELSEWHERE, 'ann', ['Half']],
  ['when the session was refused', leaveEndedSession(), 'ann', ['Half']],
  ['when the board was closed to them', currentBoardIdSet({ boardId: 'home' }), 'ann', ['Half']],
  ['not against their wish', simpleLogout(), 'ann', []],
  ['for nobody else', ENDED_ELSEWHERE, 'bob', []],
])('keeps a comment that was not sent for its author, %s', async (_name, ending, _id, texts) => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  const store = signedInStore();
  store.dispatch(currentBoardIdSet({ boardId: 'board' }));
  store.dispatch(preCommitComment({ _id: 'thread', text: convertSimpleStringToTiptapContent('Half') }));
  store.dispatch(ending as AppAction);

  const drafts = await takeDrafts({ userId: _id, boardId: 'board' });
  for (const { draft } of drafts) draft.end();
  expect(drafts.map(({ edit }) => edit.kind === 'comment' && getEditorJsonText(edit.text))).toEqual(texts);
});

const tellOf = (text: string) => openErrorModal('LOST_TEXT', { lostTexts: [text] });

it.each([
  ['the session ends', [tellOf('Milk'), tellOf('Tea')], ENDED_ELSEWHERE, [['Milk', 'Tea']]],
  ['their author closes the notice', [tellOf('Milk')], closeErrorModal(), []],
  ['the session ends before they are told of', [lostTextsChanged(['Milk'])], ENDED_ELSEWHERE, [['Milk']]],
  [
    'the session ends after that, and only once',
    [lostTextsChanged(['Milk']), tellOf('Milk'), lostTextsChanged([])],
    ENDED_ELSEWHERE,
    [['Milk']],
  ],
])('keeps or forgets lost texts on the device when %s', async (_name, losses, ending, kept) => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  const store = signedInStore();
  for (const loss of losses) store.dispatch(loss);
  store.dispatch(ending as AppAction);

  const drafts = await takeDrafts({ userId: 'ann', boardId: ANY_BOARD });
  for (const { draft } of drafts) draft.end();
  expect(drafts.map(({ edit }) => edit.kind === 'lostWork' && edit.lostTexts)).toEqual(kept);
});

it.each([
  ['of another device', { remote: true, deviceId: 'other' }, 'ann', 'secret'],
  ['of this device by the service', { remote: true, deviceId: getDeviceId() }, 'guest', null],
  ['before a reload', { force: true }, 'guest', 'secret'],
])('after a sign-out %s', (_name, fields, userId, token) => {
  const store = signedInStore();
  store.dispatch({ type: LOGOUT, userId: 'ann', ...fields });
  expect([getCurrentUserId(store.getState()), getCurrentUserToken()]).toEqual([userId, token]);
});

it.each(['https://evil.test', '//evil.test', '/\\evil.test', '/\t/evil.test', 'javascript:alert(1)'])(
  'never returns to %j after signing in',
  (from) => expect(getReturnUrl({ from })).toBeUndefined(),
);

it.each([
  [`h.${Buffer.from('{"_id":"é>>>???"}').toString('base64url')}`, { _id: 'é>>>???' }],
  ['h.nonsense.s', null],
  ['nodots', null],
  [null, null],
])('reads the token %s as %j', (token, payload) => {
  expect(simpleDecodeJwt(token)).toEqual(payload);
});
