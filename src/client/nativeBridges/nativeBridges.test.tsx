/*
 * Runs the bridges against a fake native host and a real board store. The host function stubs the
 * globals, fills the store and attaches one bridge; a test then emits native events and looks at
 * the dispatched actions, the created elements or the calls that reached the fake plugin. The
 * theme test at the end needs no bridge and renders a hook with a stub of its own.
 */
import { act } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getElementType, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { selectOnlyElements } from '../element/selection/selectionActions.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { navigateToElement } from '../routing/navigationActions.ts';
import { push } from '../routing/routingActions.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { setTheme } from '../theme/themeActions.ts';
import { THEMES } from '../theme/themeConstants.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { saveSelectionToClipboard } from '../workspace/clipboard/clipboardUtils.ts';
import { attachDeepLinking } from './deepLinks.ts';
import { attachEditingCommands } from './editingCommands.ts';
import { attachBridges, type NativeBridge } from './nativeListeners.ts';
import { attachViewers } from './nativeViewers.ts';
import { addListenerForPushNotificationRegistration } from './pushRegistration.ts';
import { attachQuickAdd } from './quickNotesBridges.ts';
import { attachShareExtensions } from './shareExtensionActions.ts';
import { useNativeThemeManager } from './useNativeThemeManager.ts';

const OWN = 'https://app.example.com';
/**
 * Fourteen characters after the slash, the shortest id that the deep-link pattern accepts.
 */
const BOARD = '/1Ab2Cd3Ef4Gh5I';
const PLAN = { type: 'PDF', url: `${OWN}/plan.pdf` };

// Capacitor, the client configuration and fetch are stubbed as globals, and would otherwise last
// into the next test.
afterEach(() => vi.unstubAllGlobals());

/** A native app in which one fake stands for every plugin. */
function host(bridge: NativeBridge) {
  const listeners = new Map<string, (payload: unknown) => unknown>();
  // Two of the mocks answer the names of the listeners present at the time of the call, which lets
  // a test prove that listening came first. The read mock never settles.
  const plugin = {
    async addListener(name: string, listener: (payload: unknown) => unknown) {
      // The listener is stored one tick late, so a bridge that reports itself ready without
      // waiting for addListener shows up in the recorded names.
      await Promise.resolve();
      listeners.set(name, listener);
      return { remove: () => listeners.delete(name) };
    },
    alert: vi.fn(),
    get: vi.fn(async () => ({ url: `${OWN}/verification-success` })),
    read: vi.fn(() => new Promise(() => undefined)),
    show: vi.fn(),
    presentImageCarousel: vi.fn(),
    presentPDFViewer: vi.fn(),
    registerPushNotificationsOnDevice: vi.fn(() => [...listeners.keys()]),
    pushNotificationRegistrationSuccessful: vi.fn(),
    listenerSetupComplete: vi.fn(() => [...listeners.keys()]),
  };
  // The proxy answers the same fake under every plugin name, so all calls can be checked on one
  // object.
  vi.stubGlobal('Capacitor', { getPlatform: () => 'ios', Plugins: new Proxy({}, { get: () => plugin }) });
  vi.stubGlobal('__clientconf', { urlBase: OWN, apiRoot: OWN });

  const store = createBoardStore(
    { id: 'note', location: onCanvas('board', 0, 0) },
    { id: 'photo', elementType: 'IMAGE', location: onCanvas('board', 0, 20) },
    { id: 'plan', elementType: 'FILE', location: onCanvas('board', 0, 40), content: { file: PLAN } },
    { id: 'quick', elementType: 'BOARD', location: undefined, acl: { ada: 31 } },
  );
  store.dispatch(setCurrentUser({ _id: 'ada', clientId: '00000a', quickNotesRootId: 'quick' }));
  // Taken after the set-up and before the bridge is attached, so getCreated can pick out new
  // elements by their ids.
  const before = getElements(store.getState());
  const detach = attachBridges(store, [bridge]);

  async function emit(name: string, payload: unknown) {
    // Waits for the late registration and then for the listener's own result. Work that a listener
    // starts without returning it is not covered, which is why some tests wait once more.
    await vi.waitUntil(() => listeners.has(name), { interval: 1 });
    await listeners.get(name)?.(payload);
  }
  const getCreated = () =>
    [...getElements(store.getState())].flatMap(([id, element]) => (before.has(id) ? [] : [element]));
  return { ...store, plugin, listeners, emit, detach, getCreated };
}

// One row for each accepted kind of link: a path below a board, a p parameter, the app's scheme, a
// password change and an e-mail verification. The last route comes from the address that the fake
// get answers.
it.each([
  [`${OWN}${BOARD}/plan?x=1`, `${BOARD}/plan?x=1`],
  [`${OWN}${BOARD}?p=12345678901`, `${BOARD}?p=12345678901`],
  [`quorvine://board${BOARD}`, BOARD],
  [`${OWN}/change-password?code=7`, '/change-password?code=7'],
  [`${OWN}/api/auth/email/verify?code=7`, '/verification-success'],
])('the opened link %s leads to %s', async (url, route) => {
  const { emit, dispatched } = host(attachDeepLinking);
  await emit('appUrlOpen', { url });
  await vi.waitFor(() => expect(dispatched.at(-1)).toMatchObject(push(route, {})));
});

// Each row misses narrowly: ten characters in p where eleven are needed, a host that merely begins
// like the own one, http for https, a known path on another host, the own address inside a query,
// and text that is no address.
it.each([
  `${OWN}${BOARD}?p=1234567890`,
  `${OWN}.evil.test${BOARD}`,
  `http://app.example.com${BOARD}`,
  'https://evil.test/change-password?code=7',
  `https://evil.test/?${OWN}/api/auth/email/verify`,
  'nonsense',
])('the opened link %s is neither followed nor fetched', async (url) => {
  const { emit, dispatched, plugin } = host(attachDeepLinking);
  // Setting the user has already been dispatched by host, so the record is emptied to leave only
  // what the link causes.
  dispatched.length = 0;
  await emit('appUrlOpen', { url });
  expect(plugin.alert).toHaveBeenCalledWith(expect.objectContaining({ message: `URL: ${url}` }));
  expect([...dispatched, ...plugin.get.mock.calls]).toEqual([]);
});

it('makes a link of a shared address, and of other text a note in which nothing is markup', async () => {
  const { emit, getCreated } = host(attachShareExtensions);
  const href = 'https://example.com/a';
  await emit('shareText', { text: href });
  await emit('shareText', { text: `<b>${href} ${href}\n\na < b` });

  const [link, note] = ['LINK', 'CARD'].map((type) => getCreated().find((each) => getElementType(each) === type));
  const anchor = { text: href, marks: [{ type: 'link', attrs: { href } }] };
  expect(getContent(link)).toMatchObject({ url: href });
  // One block for each of the three lines. The empty object stands for the blank line, whose
  // content does not matter here, and the markup characters must come back as plain text.
  expect(getContent(note)?.textContent).toMatchObject({
    content: [{ content: [{ text: '<b>' }, anchor, { text: ' ' }, anchor] }, {}, { content: [{ text: 'a < b' }] }],
  });
});

it('asks for shared content only once it listens, and leaves no listener behind', async () => {
  const { plugin, listeners, detach } = host(attachShareExtensions);
  // The recorded names show that both listeners were in place, in this order, when the call was
  // made.
  await vi.waitFor(() => expect(plugin.listenerSetupComplete).toHaveReturnedWith(['shareText', 'shareFile']));
  detach();
  // Handles are removed through their promises, so the map empties only after detach has returned.
  await vi.waitFor(() => expect(listeners.size).toBe(0));
});

// The last row shows that an unknown type falls back to a card.
it.each([
  ['ToDo', 'TASK_LIST'],
  ['IMAGE', 'IMAGE'],
  ['anything', 'CARD'],
])('the quick-add button %j makes a %s among the quick notes', async (type, expected) => {
  const { emit, getCreated } = host(attachQuickAdd);
  await emit('createNewQuicknoteElement', { type });
  expect(getElementType(getCreated().find((element) => getParentId(element) === 'quick'))).toBe(expected);
});

it("pastes copied elements, unless the device's clipboard has changed since", async () => {
  const { emit, dispatch, plugin, getCreated } = host(attachEditingCommands);
  dispatch(selectOnlyElements({ ids: ['note'] }));
  dispatch(saveSelectionToClipboard('copy'));

  // A minute ago is older than the copy just made, so the element is pasted and the clipboard
  // stays unread. A minute ahead turns this round.
  await emit('editAction', { action: 'paste', lastChangedTimestamp: Date.now() - 60_000 });
  expect([getCreated().length, plugin.read.mock.calls.length]).toEqual([1, 0]);
  await emit('editAction', { action: 'paste', lastChangedTimestamp: Date.now() + 60_000 });
  // The count of elements stays at one because the fake read never settles; the test proves only
  // that the clipboard was asked.
  expect([getCreated().length, plugin.read.mock.calls.length]).toEqual([1, 1]);
});

it('hands pictures and PDFs to the native viewers, unless they are opened for editing', () => {
  const { dispatch, plugin, detach } = host(attachViewers);
  // This visit is for editing and must not open the viewer. The loop then visits the same picture
  // plainly, between a note and a PDF.
  dispatch(navigateToElement({ elementId: 'photo', params: { 'editing-image': true } }));
  for (const elementId of ['note', 'photo', 'plan']) dispatch(navigateToElement({ elementId }));

  const shown = plugin.presentImageCarousel.mock.calls.map(([call]) => Object.keys(JSON.parse(call.allImages)));
  // A single carousel holding only the photo: neither the editing visit nor the note has added a
  // call.
  expect(shown).toEqual([['photo']]);
  expect(plugin.presentPDFViewer.mock.calls).toEqual([[{ pdfUrl: PLAN.url }]]);
  // nativeViewer is shared across the module, so its present function would otherwise outlast this
  // test.
  detach();
});

it.each([
  [200, 1],
  [400, 0],
])('hands the device token to the service, and after a %i confirms it %i times', async (status, confirmations) => {
  const fetch = vi.fn(async (_url: string, _init: RequestInit) => Response.json({}, { status }));
  vi.stubGlobal('fetch', fetch);
  const { emit, plugin } = host(addListenerForPushNotificationRegistration);
  await emit('registerToken', { token: 'abc' });

  // The recorded name shows that the device was asked to register only once the token's listener
  // was there.
  expect(plugin.registerPushNotificationsOnDevice).toHaveReturnedWith(['registerToken']);
  expect(JSON.parse(String(fetch.mock.calls[0][1].body))).toEqual({ deviceToken: 'abc', subscriptionType: 'APNS' });
  expect(plugin.pushNotificationRegistrationSuccessful).toHaveBeenCalledTimes(confirmations);
});

it("gives the device's keyboard and status bar the theme, and each change of it", () => {
  const setStyle = vi.fn(async () => {});
  // Both plugins share one mock, so each theme accounts for two calls: LIGHT twice on mounting,
  // DARK twice after the change.
  vi.stubGlobal('Capacitor', { Plugins: { Keyboard: { setStyle }, StatusBar: { setStyle } } });
  function View() {
    useNativeThemeManager();
    return null;
  }
  const { store } = renderWithStores(<View />);
  // act lets the hook's effects run before the calls are compared.
  act(() => void store.dispatch(setTheme(THEMES.DARK)));
  expect(setStyle.mock.calls).toEqual(['LIGHT', 'LIGHT', 'DARK', 'DARK'].map((style) => [{ style }]));
});
