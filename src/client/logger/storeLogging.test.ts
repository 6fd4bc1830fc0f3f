import { List, Map, Set } from 'immutable';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { setActiveTiptapEditor } from '../components/documentEditor/store/activeTiptapEditor.ts';
import { configureTiptapEditorStore } from '../components/documentEditor/store/configureTiptapEditorStore.ts';
import { editorStateChanged } from '../components/editor/store/editorActions.ts';
import { openPopup } from '../components/popupPanel/popupActions.ts';
import { type DebugSettings, setDebugSettings } from '../debug/debugUtil.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { getMiddleware } from '../store/getMiddleware.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { createLogger } from './actionLogger.ts';
import { getDifferences } from './stateDiff.ts';
import { loadStoreLoggers } from './storeLogging.ts';

const misbehave: AppMiddleware = (store) => (next) => (action) => {
  if (action.type === 'FAILING') throw new Error('Broken');
  if (action.type === 'OUTER') store.dispatch({ type: 'INNER' });
  return next(action);
};

async function start(settings: DebugSettings) {
  setDebugSettings(settings);
  await loadStoreLoggers();
  const group = vi.spyOn(console, 'groupCollapsed').mockImplementation(() => {});
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const { dispatch } = createAppStore([...getMiddleware(), misbehave]);
  // A store's first action brings the announcement of the connection status with it.
  dispatch({ type: 'FIRST' });
  group.mockClear();
  log.mockClear();
  const getTitles = () => group.mock.calls.map(([title]) => title.replace(/%c|\(in \d+\.\d\d ms\)/g, '').trim());
  return { dispatch, log, getTitles };
}

afterEach(() => {
  vi.restoreAllMocks();
  performance.clearMeasures();
});

it.each([
  [{}, 0, 0],
  [{ 'logs.store-log.main': true }, 1, 0],
  [{ 'logs.store-log': true, 'logs.store-log.main': false }, 0, 1],
])('with the settings %j logs an action %i times and times it %i times', async (settings, logged, timed) => {
  const { dispatch, getTitles } = await start(settings);
  dispatch({ type: 'ANY' });
  expect(getTitles()).toHaveLength(logged);
  expect(performance.getEntriesByName('ANY')).toHaveLength(timed);
});

it('names the members of a batch, and prints nested actions once each, the outer first', async () => {
  const { dispatch, getTitles } = await start({ logs: true });
  dispatch(createBatchAction({ actions: [{ type: 'A' }, { type: 'B' }], source: 'WORKER' }));
  dispatch({ type: 'COMPOSE_EMAIL_SET_EDITOR_STATE' });
  dispatch(editorStateChanged(null));
  configureTiptapEditorStore().dispatch(setActiveTiptapEditor(null));
  dispatch({ type: 'OUTER' });
  expect(getTitles()).toEqual(['batch action A, B * WORKER *', 'action OUTER', 'action INNER']);
});

it('prints a failure and lets it go on to the caller', async () => {
  const { dispatch, log } = await start({ logs: true });
  expect(() => dispatch({ type: 'FAILING' })).toThrow('Broken');
  expect(log).toHaveBeenCalledWith(expect.stringContaining('error'), expect.anything(), new Error('Broken'));
});

it('tells when an action came and what it changed, if asked for details', async () => {
  const { dispatch, log } = await start({ logs: true, storeDetails: true });
  dispatch(openPopup('search', null));
  expect(vi.mocked(console.groupCollapsed).mock.calls[0]?.[0]).toMatch(/@ \d\d:\d\d:\d\d\.\d{3} /);
  expect(log).toHaveBeenLastCalledWith('%c ADDED:', expect.anything(), 'app.popup.active.search', null);
});

it('prints each part by the operation of its level, and a trace when the console is to have one', () => {
  const methods = ['groupCollapsed', 'log', 'info', 'trace'] as const;
  const [, log, info, trace] = methods.map((method) => vi.spyOn(console, method).mockImplementation(() => {}));
  const level = { action: 'info', nextState: () => undefined } as const;
  const { dispatch } = createAppStore([createLogger({ formatTitle: () => [], level })]);
  console.withTrace = true;
  onTestFinished(() => void delete console.withTrace);
  dispatch({ type: 'ANY' });
  expect([log, info, trace].map((printed) => printed?.mock.calls.length)).toEqual([0, 1, 1]);
});

it.each([
  [{ a: { b: 1 } }, Map({ a: Map({ b: 2 }) }), [{ kind: 'CHANGED', path: ['a', 'b'], before: 1, after: 2 }]],
  [
    { a: 1 },
    { b: 1 },
    [
      { kind: 'DELETED', path: ['a'] },
      { kind: 'ADDED', path: ['b'], after: 1 },
    ],
  ],
  [List(['x']), ['x', 'y'], [{ kind: 'ARRAY', path: [], index: 1, item: 'y' }]],
  [{ a: [1, 2] }, { a: [1] }, [{ kind: 'ARRAY', path: ['a'], index: 1, item: 2 }]],
  [{ a: [Set(['x'])] }, { a: [Set(['x'])] }, []],
])('finds the difference between %j and %j', (before, after, expected) => {
  expect(getDifferences(before, after)).toEqual(expected);
});
