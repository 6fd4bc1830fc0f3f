import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { drawingTuning, getPathStroke } from '#common/drawings/strokeOutline.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { selectOnlyElements } from '../element/selection/selectionActions.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { applyActions, stateAfter } from '../testing/stateAfter.ts';
import { undoAction } from '../utils/undoRedo/undoRedoActions.ts';
import { DebugManager } from './DebugManager.ts';
import { enableDebugTools, setDebugToolbarEnabled, toggleDebugTool, updateDebugTool } from './debugActions.ts';
import { debugToolProperty, isDebugEnabledSelector, isDebugToolbarEnabledSelector } from './debugStateSelector.ts';
import { setDebugSettings } from './debugUtil.ts';
import { logDebugData } from './log/logUtils.ts';
import { DocumentModeCanvasDebugger } from './overlays/DocumentModeCanvasDebugger.tsx';
import { DebugContext } from './toolbar/debugInputs.tsx';
import { DrawingDebugToolPopup } from './toolbar/tools/canvasToolPopups.tsx';
import { convertSelectionToTiptap } from './toolbar/tools/editorConversion.ts';

beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}));

afterEach(() => {
  setDebugSettings({});
  vi.restoreAllMocks();
});

it('leaves the state alone until debugging is on', () => {
  const before = stateAfter();
  const actions = [
    updateDebugTool({ toolName: 'zoom', showOrigin: true }),
    toggleDebugTool({ toolName: 'zoom', enabled: true }),
    setDebugToolbarEnabled(false),
  ];
  expect(applyActions(before, ...actions).get('debug')).toBe(before.get('debug'));
});

it('keeps a switch on beside others, and after its tool and the toolbar are off', () => {
  const state = stateAfter(
    setDebugToolbarEnabled(true),
    updateDebugTool({ toolName: 'zoom', showOrigin: true }),
    updateDebugTool({ toolName: 'zoom', documentView: true }),
    toggleDebugTool({ toolName: 'zoom', enabled: false }),
    setDebugToolbarEnabled(false),
  );
  expect(debugToolProperty('zoom', 'showOrigin')(state)).toBe(true);
  expect(isDebugEnabledSelector(state)).toBe(true);
});

it.each([
  [{}, false, false],
  [{ global: true }, true, false],
  [{ global: false, toolbar: true }, true, true],
])('follows the settings %j at the start and after a sign-out', (settings, enabled, toolbar) => {
  setDebugSettings(settings);
  const { store } = renderWithStores(<DebugManager />);
  const read = () => [isDebugEnabledSelector(store.getState()), isDebugToolbarEnabledSelector(store.getState())];

  expect(read()).toEqual([enabled, toolbar]);
  act(() => void store.dispatch({ type: LOGOUT }));
  expect(read()).toEqual([enabled, toolbar]);
});

it('shapes strokes with a slider', () => {
  const path = { id: 'a', size: 8, color: 'red', points: [0, 40, 80, 120].map((x) => [x, 0, 0.5] as const) };
  const before = getPathStroke(path);
  renderWithStores(
    <DebugContext value="drawing">
      <DrawingDebugToolPopup />
    </DebugContext>,
    enableDebugTools(),
  );

  const slider = screen.getByRole('slider', { name: 'Start taper' });
  fireEvent.change(slider, { target: { value: '50' } });
  expect(slider.nextElementSibling?.textContent).toBe('50');
  expect(getPathStroke(path)).not.toEqual(before);
  drawingTuning.startTaper = 0;
});

it('converts the selected block texts, and only those, in one undo step', () => {
  const blockText = (text: string) => ({
    blocks: [{ key: 'k', type: 'unstyled', text, depth: 0, inlineStyleRanges: [], entityRanges: [] }],
    entityMap: {},
  });
  const nodeText = (text: string) => ({
    type: 'doc',
    content: [{ type: 'paragraph', content: [{ type: 'text', text }] }],
  });
  const stored = [blockText('a'), blockText('b'), nodeText('c')];
  const ids = ['a', 'b', 'c'];
  const store = createBoardStore(...ids.map((id, index) => ({ id, content: { textContent: stored[index] } })));
  const texts = () => ids.map((id) => getTextContent(store.element(id)));

  store.dispatch(selectOnlyElements({ ids }));
  store.dispatch(convertSelectionToTiptap());
  expect(texts()).toMatchObject(ids.map(nodeText));

  store.dispatch(undoAction());
  expect(texts()).toEqual(stored);
});

it('draws a layout in pixels, with each place in the reading order', () => {
  const bounds = { top: 1, left: 2, right: 10, bottom: 4 };
  const children = ['first-abcd', 'lost-wxyz'].map((id) => ({ cluster: { id, bounds } }));
  const layout = {
    order: ['other', 'first-abcd'],
    details: { children: [{ children: [{ cluster: { bounds }, children }] }] },
  };
  const { container } = render(<DocumentModeCanvasDebugger layout={layout} gridSize={10} />);

  const box = container.querySelector('.element rect');
  expect(['x', 'y', 'width', 'height'].map((name) => box?.getAttribute(name))).toEqual(['20', '10', '80', '30']);
  expect([...container.querySelectorAll('text')].map((text) => text.textContent)).toEqual(['2 · abcd', '0 · wxyz']);
});

it('lines up the values of all sections of a log block', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  setDebugSettings({ global: true });
  logDebugData([
    { title: 'User', entries: [['ID', 1]] },
    { title: 'Board', entries: [['Board ID', 2]] },
  ]);

  const rule = '_'.repeat(20);
  expect(log.mock.lastCall?.[0].replaceAll('%c', '')).toBe(
    `\nUSER\n${rule}\n\n  ID:       1\n\nBOARD\n${rule}\n\n  Board ID: 2\n\n`,
  );
});
