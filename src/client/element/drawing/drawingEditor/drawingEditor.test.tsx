import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { elementsPurge } from '../../actions/elementLoadActions.ts';
import { takeDrafts } from '../../drafts/keepDraft.ts';
import { getSvgFileText } from '../drawingUtils.ts';
import { DrawingEditorCanvas } from './canvas/DrawingEditorCanvas.tsx';
import { createPathStore } from './pathStore.ts';
import { getTouchedIds, replaceTouched } from './rebasePaths.ts';
import { useDrawingEditor } from './useDrawingEditor.ts';
import { createFingerTapReader } from './useTabletGestures.ts';

const VIEW_BOX = { x: 0, y: 0, width: 200, height: 200 };

beforeEach(() => {
  localStorage.clear();
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 100, 100));
});
afterEach(() => vi.restoreAllMocks());

/** Opens an editor that shows the drawing at half its size. `leave` answers what was saved, if anything. */
function openEditor(storedPaths: DrawingPaths = []) {
  const onSave = vi.fn<(paths: DrawingPaths) => void>();
  function Editor() {
    const editor = useDrawingEditor({
      storedPaths,
      target: { gridSize: 10 },
      canvasScale: 0.5,
      onSave,
      onClose: () => {},
    });
    return (
      <DrawingEditorCanvas editor={editor} viewBox={VIEW_BOX}>
        <input />
        <button type="button" onClick={editor.discardAndClose} />
      </DrawingEditorCanvas>
    );
  }
  const board = { id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } } as const;
  const { unmount, store } = renderWithStores(
    <Editor />,
    setCurrentUser({ _id: 'ada' }),
    loadTestElements(board, { id: 'home', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } }),
    currentBoardIdSet({ boardId: 'board' }),
  );

  return function leave({ isShutOut = false, boardId = 'board' } = {}) {
    if (isShutOut) act(() => void store.dispatch(elementsPurge(['board'], [])));
    act(() => void store.dispatch(currentBoardIdSet({ boardId })));
    unmount();
    expect(onSave.mock.calls.length).toBeLessThanOrEqual(1);
    return onSave.mock.lastCall?.[0];
  };
}

const getCanvas = () => screen.getByRole('img');
const press = (key: string, modifiers = {}) => fireEvent.keyDown(document.body, { key, ...modifiers });

function draw(spots: number[][], pointer = {}) {
  const at = ([clientX, clientY]: number[]) => ({
    clientX,
    clientY,
    pointerType: 'mouse',
    isPrimary: true,
    ...pointer,
  });
  fireEvent.pointerDown(getCanvas(), at(spots[0]));
  for (const spot of spots) fireEvent.pointerMove(getCanvas(), at(spot));
  fireEvent.pointerUp(getCanvas(), at(spots[spots.length - 1]));
}

it('saves the strokes of somebody who goes on to a board that has yet to be fetched', () => {
  const leave = openEditor();
  draw([[10, 10]]);
  expect(leave({ boardId: 'unfetched' })).toHaveLength(1);
});

it.each([
  ['at once', 'r', 2],
  ['with what was undone before', 'rr', 3],
  ['with its undo steps', 'ru', 1],
])('saves nothing that is discarded, and lets the next editor redo it %s', (_how, keys, count) => {
  const leave = openEditor();
  for (let strokes = 0; strokes < 3; strokes++) draw([[10, 10]]);
  press('z', { ctrlKey: true });
  fireEvent.click(screen.getByRole('button'));
  expect(leave()).toBeUndefined();

  const leaveNext = openEditor();
  for (const key of keys) press('z', { ctrlKey: true, shiftKey: key === 'r' });
  expect(leaveNext()).toHaveLength(count);
});

it('keeps the strokes of somebody who is shut out meanwhile, and led home, as a draft', async () => {
  const leave = openEditor();
  draw([[10, 10]]);
  expect(leave({ isShutOut: true, boardId: 'home' })).toBeUndefined();
  const [{ edit, draft }] = await takeDrafts({ userId: 'ada', boardId: 'board' });
  expect(edit).toMatchObject({ paths: [{ points: [[20, 20, 0]] }] });
  draft.end();
});

describe('drawing', () => {
  it.each(['"wide"', '-4'])('uses the medium pen in place of a stored size of %s', (stored) => {
    localStorage.setItem('quorvine.drawing.stroke-size', stored);
    const leave = openEditor();
    draw([
      [10, 10],
      [10, 30],
    ]);
    expect(leave()).toMatchObject([
      {
        size: 8,
        thinning: 0,
        points: [
          [20, 20, 0],
          [20, 60, 0],
        ],
      },
    ]);
  });

  it('takes no right button, and no touch beside a pen', () => {
    const leave = openEditor();
    draw([[1, 1]], { button: 2 });
    draw([[2, 2]], { pointerType: 'pen', pressure: 0.333 });
    draw([[3, 3]], { pointerType: 'touch' });
    expect(leave()?.map(({ points }) => points)).toEqual([[[4, 4, 0.33]]]);
  });

  it('keeps from the board the fingers that land while another one draws', () => {
    const onBoardTouch = vi.fn();
    document.body.addEventListener('touchstart', onBoardTouch, { once: true });
    openEditor();
    const touches = [1, 2].map((identifier) => ({ identifier, clientX: 0, clientY: 0 }));
    fireEvent.pointerDown(getCanvas(), { pointerType: 'touch', isPrimary: true });
    fireEvent.touchStart(getCanvas(), { touches });
    expect(onBoardTouch).not.toHaveBeenCalled();

    fireEvent.pointerUp(getCanvas());
    fireEvent.touchStart(getCanvas(), { touches });
    expect(onBoardTouch).toHaveBeenCalled();
  });

  it('ends at a double click without its dots, but with a stroke that starts there', () => {
    const leave = openEditor();
    draw([
      [10, 10],
      [60, 60],
    ]);
    draw([[10, 10]]);
    fireEvent.doubleClick(getCanvas(), { clientX: 10, clientY: 10 });
    expect(leave()?.map(({ points }) => points.length)).toEqual([2]);
  });

  it('lets no Space that is pressed amid a stroke close the sketch', () => {
    const onBoardKey = vi.fn();
    document.addEventListener('keydown', onBoardKey, { once: true });
    openEditor();
    fireEvent.pointerDown(getCanvas(), { pointerType: 'mouse', isPrimary: true });
    press(' ');
    expect(onBoardKey).not.toHaveBeenCalled();

    fireEvent.pointerUp(getCanvas());
    press(' ');
    expect(onBoardKey).toHaveBeenCalled();
  });

  it('keeps its keys from the board, and leaves a text field its own', () => {
    const onBoardKey = vi.fn();
    document.addEventListener('keydown', onBoardKey, { once: true });
    const leave = openEditor();
    draw([[10, 10]]);
    press('z', { ctrlKey: true });
    expect(press('/')).toBe(false);
    expect(onBoardKey).not.toHaveBeenCalled();
    expect(press(' '), 'Space presses buttons').toBe(true);

    fireEvent.keyDown(screen.getByRole('textbox'), { key: 'e' });
    expect(getCanvas().classList).toContain('DrawingEditorCanvasDrawMode');
    expect(leave()).toBeUndefined();
  });
});

it('selects with a marquee, toggles with Shift, and sizes the selection at the scale of the canvas', () => {
  const upright = (id: string, x: number) => ({ ...strokeThrough(id, [x, 20], [x, 80]), size: 16 });
  const leave = openEditor([upright('a', 40), upright('b', 120)]);
  press('v');
  draw([[20, 25]]);
  draw(
    [
      [2, 2],
      [90, 90],
    ],
    { shiftKey: true },
  );
  press('2');
  expect(leave()?.map(({ size }) => size)).toEqual([16, 8]);
});

it('moves a stroke as far as the pointer has come, even when the browser had no time to draw the last step', () => {
  const leave = openEditor([strokeThrough('a', [20, 20], [20, 60])]);
  press('v');
  const pointer = { pointerType: 'mouse', isPrimary: true, clientY: 20 };
  fireEvent.pointerDown(getCanvas(), { ...pointer, clientX: 10 });
  act(() => {
    fireEvent.pointerMove(getCanvas(), { ...pointer, clientX: 40 });
    fireEvent.pointerUp(getCanvas(), { ...pointer, clientX: 40 });
  });
  expect(leave()?.[0].points[0]).toEqual([80, 20, 0]);
});

it('draws on with the same pen after a stroke was selected', () => {
  const leave = openEditor([{ ...strokeThrough('red', [20, 20]), size: 30, color: 'RED' }]);
  press('v');
  draw([[10, 10]]);
  press('p');
  draw([[50, 50]]);
  expect(leave()?.map(({ size, color }) => [size, color])).toEqual([
    [30, 'RED'],
    [8, null],
  ]);
});

it('brings back with one undo what one sweep of the eraser has taken away', () => {
  const leave = openEditor([10, 60, 110].map((x) => strokeThrough(`${x}`, [x, 20], [x, 80])));
  press('e');
  draw([
    [5, 25],
    [40, 25],
    [70, 25],
  ]);
  expect(getCanvas().querySelector('path')).toBeNull();
  press('z', { ctrlKey: true });
  expect(leave()).toBeUndefined();
});

it('brings back what a sweep of the eraser takes away after an undo', () => {
  const leave = openEditor([10, 60].map((x) => strokeThrough(`${x}`, [x, 20], [x, 80])));
  const undo = () => press('z', { ctrlKey: true });
  press('e');
  const at = (clientX: number) => ({ clientX, clientY: 25, pointerType: 'mouse', isPrimary: true });
  fireEvent.pointerDown(getCanvas(), at(0));
  fireEvent.pointerMove(getCanvas(), at(20));
  undo();
  fireEvent.pointerMove(getCanvas(), at(40));
  expect(getCanvas().querySelectorAll('path')).toHaveLength(1);
  undo();
  expect(leave()).toBeUndefined();
});

it('remembers a hundred steps, and forgets the undone ones at a new step', () => {
  const store = createPathStore([]);
  for (let count = 1; count <= 150; count++) store.setPaths([...store.getPaths(), strokeThrough(`${count}`, [0, 0])]);
  for (let count = 1; count <= 101; count++) store.undoPath();
  expect(store.getPaths()).toHaveLength(50);

  store.redoPath();
  store.removePaths(new Set(['1']));
  store.redoPath();
  expect(store.getPaths()).toHaveLength(50);
});

describe('when somebody else saves the same drawing', () => {
  const [a, b, added] = ['a', 'b', 'added'].map((id) => strokeThrough(id, [0, 0]));
  const [own, movedHere, movedThere] = [
    strokeThrough('own', [0, 0]),
    strokeThrough('a', [1, 1]),
    strokeThrough('a', [2, 2]),
  ];

  it.each([
    ['new strokes of both stay', [a, b, own], [a, b, added], [a, b, added, own]],
    ['erasures of both hold', [b], [a], []],
    ['their move holds', [a, b, own], [movedThere, b], [movedThere, b, own]],
    ['a stroke that both moved is where it was put here', [movedHere, b], [movedThere, b], [movedHere, b]],
    ['a stroke that was moved here outlives their erasure', [movedHere, b], [b], [b, movedHere]],
  ])('%s', (_name, here, there, merged) => {
    const store = createPathStore([a, b]);
    store.setPaths(here);
    store.rebase([a, b], there);
    expect(store.getPaths()).toEqual(merged);
    store.undoPath();
    expect(store.getPaths()).toEqual(there);
  });
});

it.each([
  ['two fingers twice', [2, 2], 400, ['undoPath']],
  ['two fingers twice, slowly', [2, 2], 700, []],
  ['three fingers twice, landing one by one', [1, 2, 3, 1, 2, 3], 50, ['redoPath']],
])('reads %s', (_name, counts, gap, commands) => {
  const readTap = createFingerTapReader();
  expect(counts.flatMap((count, index) => readTap(count, 1000 + index * gap) ?? [])).toEqual(commands);
});

describe('two touches that land twice', () => {
  const touch = (type: 'touchStart' | 'touchMove', clientX: number) =>
    fireEvent[type](getCanvas(), { touches: [1, 2].map((identifier) => ({ identifier, clientX, clientY: 0 })) });

  it.each([
    ['undo a stroke', () => {}, 0],
    ['undo nothing when they move the board', () => touch('touchMove', 50), 1],
    ['undo nothing when they are the hand that draws', () => draw([[50, 50]], { pointerType: 'pen' }), 3],
  ])('%s', (_name, goOn, strokes) => {
    const leave = openEditor();
    draw([[10, 10]]);
    for (let count = 0; count < 2; count++) {
      touch('touchStart', 0);
      goOn();
    }
    expect(leave()?.length ?? 0).toBe(strokes);
  });
});

it('exports strokes and paper, and nothing else that the stored markup holds', () => {
  const svg =
    '<svg viewBox="0 0 30 20" onload="x()"><style>*{}</style><script>x()</script><image href="//a.test"></image><path class="stroke-only" d="M1 1"></path></svg>';
  const content = { drawing: { svg, paths: [], width: 30, height: 20 }, background: { color: 'WHITE' } };
  expect(getSvgFileText({ content })?.toLowerCase()).toBe(
    '<svg viewbox="0 0 30 20"><rect x="-1" y="-1" width="32" height="22" fill="#ffffff"/><path class="stroke-only" stroke="currentcolor" d="m1 1"></path></svg>',
  );
});

it('names the drawn, changed and erased strokes of a save, and no others', () => {
  const [kept, changed, erased, drawn] = ['kept', 'changed', 'erased', 'drawn'].map((id) => strokeThrough(id, [0, 0]));
  const touchedIds = getTouchedIds([kept, { ...changed, size: 9 }, drawn], [kept, changed, erased]);
  expect(touchedIds.sort()).toEqual(['changed', 'drawn', 'erased']);
});

it('lays touched strokes over what is stored by now: changed ones in their place, new ones on top, erased ones gone', () => {
  const [others, changed, erased, drawn] = ['others', 'changed', 'erased', 'drawn'].map((id) =>
    strokeThrough(id, [1, 1]),
  );
  const wider = { ...changed, size: 9 };
  const result = replaceTouched([changed, erased, others], [drawn, wider], ['drawn', 'changed', 'erased']);
  expect(result).toEqual([wider, others, drawn]);
});
