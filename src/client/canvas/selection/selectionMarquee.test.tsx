import { afterEach, expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { changeSelectionTo } from '../../element/selection/selectionActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getCanvasMarqueeHits } from './marqueeHitTests.ts';
import { getSelectionMarqueeDimensions } from './selectionMarqueeUtils.ts';

const viewport = document.createElement('div');
const rect = (x: number, y: number, width: number, height: number) => asRect({ x, y, width, height });

afterEach(() => document.body.replaceChildren());

it.each([
  [{ x: 40, y: 160 }, undefined, { left: 40, top: 100, width: 60, height: 60 }],
  [{ x: -20, y: -5 }, undefined, { left: 0, top: 0, width: 100, height: 100 }],
  [{ x: 400, y: 5000 }, 300, { left: 100, top: 100, width: 200, height: 4900 }],
])('spans from (100, 100) to %j within the bound %s', (current, bound, expected) => {
  expect(getSelectionMarqueeDimensions({ x: 100, y: 100 }, current, bound)).toEqual(expected);
});

it.each([
  ['overlaps a corner', [0, 0, 10.5, 10.5], ['note']],
  ['only touches an edge', [0, 0, 10, 50], []],
  ['crosses it without any width', [12, 0, 0, 50], []],
] as const)('on a note that is not drawn, a marquee that %s', (_name, [x, y, width, height], expected) => {
  const state = createBoardStore({ id: 'note', location: onCanvas('board', 10, 10) }).getState();
  const unit = getGridSize(state);
  expect(getCanvasMarqueeHits(state, viewport, rect(x * unit, y * unit, width * unit, height * unit))).toEqual(
    expected,
  );
});

it.each([
  ['holds all of it', rect(90, 90, 300, 300), ['line']],
  ['crosses the curve', rect(180, 150, 40, 100), ['line']],
  ['lies in an empty corner', rect(260, 90, 60, 40), []],
])('on a line, a marquee that %s', (_name, marquee, expected) => {
  const state = createBoardStore({ id: 'line', elementType: 'LINE', location: onCanvas('board', 10, 10) }).getState();
  document.body.innerHTML = `<div id="${getDomElementId('line')}"><svg class="svg-line"><path class="line-path" d="M0,0 Q90,110 200,200"/></svg></div>`;
  for (const node of document.querySelectorAll('div, path')) {
    const size = node.matches('path') ? 200 : 12;
    node.getBoundingClientRect = () => new DOMRect(100, 100, size, size);
  }
  expect(getCanvasMarqueeHits(state, viewport, marquee)).toEqual(expected);
});

it('selects the pin of a comment where it is drawn, above its place', () => {
  const content = { collapsed: true };
  const location = onCanvas('board', 10, 10);
  const state = createBoardStore({ id: 'pin', elementType: 'COMMENT_THREAD', location, content }).getState();
  const unit = getGridSize(state);
  expect(getCanvasMarqueeHits(state, viewport, rect(9 * unit, 8 * unit, unit, unit))).toEqual(['pin']);
  expect(getCanvasMarqueeHits(state, viewport, rect(10 * unit, 10 * unit, unit, unit))).toEqual([]);
});

it('sends only what has changed about the selection', () => {
  const store = createBoardStore({ id: 'a' }, { id: 'b' });
  for (const ids of [['a'], ['a'], ['a', 'b'], ['b']]) store.dispatch(changeSelectionTo(new Set(ids)));

  expect(store.dispatched).toMatchObject([
    { type: 'ELEMENTS_SELECTED', ids: ['a'] },
    { type: 'ELEMENTS_SELECTED', ids: ['b'] },
    { type: 'ELEMENTS_DESELECTED', ids: ['a'] },
  ]);
});
