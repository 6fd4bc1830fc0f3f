import { act, fireEvent, render, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { Provider } from 'react-redux';
import { expect, it } from 'vitest';
import { configureTiptapEditorStore } from '#client/components/documentEditor/store/configureTiptapEditorStore.ts';
import { TiptapEditorStoreProvider } from '#client/components/documentEditor/store/TiptapEditorStoreProvider.tsx';
import { typeText } from '#client/components/documentEditor/testing/typeText.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { fromLocalDate, toStoredDate } from '#common/table/cellTypes/dateNumbers.ts';
import { updateCells } from '#common/table/tableDataUtils.ts';
import { insertLines, removeLines } from '#common/table/tableStructureUtils.ts';
import type { TableCell } from '#common/table/tableTypes.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { updateCell } from '../tableActions.ts';
import { getTable } from '../tableSelector.ts';
import { CellEditor } from './CellEditor.tsx';

const id = 'table';

/** Opens the first cell of a table of one row. Leaving it answers the stored values. */
function openCell(cell: TableCell, typed?: string) {
  const content = { tableContent: { data: [[cell, { value: null }]], colWidthsGU: [10, 10] } };
  const store = createBoardStore(
    buildElement({ id, elementType: 'TABLE', location: onCanvas('board', 0, 0), content }),
  );
  const { unmount } = render(
    <Provider store={store}>
      <TiptapEditorStoreProvider store={configureTiptapEditorStore()}>
        <CellEditor elementId={id} coords={{ row: 0, col: 0 }} typed={typed} gridRef={{ current: null }} />
      </TiptapEditorStoreProvider>
    </Provider>,
  );
  const read = () => getTable(store.getState(), id);

  function leave() {
    unmount();
    return read().data.map((cells) => cells.map(({ value }) => value));
  }
  return { dispatch: store.dispatch, dispatched: store.dispatched, read, leave };
}

it.each([
  ['an empty one with today', null, undefined, toStoredDate(fromLocalDate(new Date())).slice(0, 10)],
  ['a text that is no date as it is', 'TBC', undefined, 'TBC'],
  ['the key that opened it', null, 'T', 'T'],
])('a date cell that is opened and left leaves %s', (_case, value, typed, stored) => {
  expect(openCell({ value, type: { name: 'DATE_TIME' } }, typed).leave()).toEqual([[stored, null]]);
});

it.each(['NUMERIC', 'NONE'] as const)(
  'an empty cell that is set to show the time still does when it has one',
  (dateFormat) => {
    const type = { name: 'DATE_TIME', dateFormat, timeFormat: 'TWELVE_HOUR', hasTime: true } as const;
    const { read, leave } = openCell({ value: null, type });
    leave();
    expect(read().data[0][0].type).toMatchObject(type);
  },
);

it('reads a text anew when the same is typed over it', () => {
  const { read, leave } = openCell({ value: '$5' }, '$5');
  leave();
  expect(read().data[0][0].type).toMatchObject({ name: 'CURRENCY' });
});

it('takes no Return that only confirms a conversion', () => {
  openCell({ value: null }, '日本');
  const isLeftAlone = (keyCode: number) => fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter', keyCode });
  expect([229, 13].map(isLeftAlone)).toEqual([true, false]);
});

it('writes on behind what was typed or pasted over a whole formula', () => {
  const { leave } = openCell({ value: '=1+1' });
  const cell = screen.getByRole<HTMLElement & { editor: Editor }>('textbox');
  const selectAll = () => fireEvent.keyDown(cell, { key: 'a', ctrlKey: true });
  selectAll();
  typeText(cell.editor, '=2+2');
  expect(cell.textContent).toBe('=2+2');

  selectAll();
  fireEvent.paste(cell, { clipboardData: { getData: () => '=3+3' } });
  typeText(cell.editor, '*4');
  expect(leave()).toEqual([['=3+3*4', null]]);
});

it('brings the old value back by undo, and by redo what was typed over it', () => {
  // Undo scrolls to the caret, which has no place here.
  Object.assign(Range.prototype, { getClientRects: () => [], getBoundingClientRect: () => new DOMRect() });
  const { leave } = openCell({ value: 'Elm' }, 'Oak');
  const { editor } = screen.getByRole<HTMLElement & { editor: Editor }>('textbox');
  editor.commands.undo();
  expect(editor.getText()).toBe('Elm');
  editor.commands.redo();
  expect(leave()).toEqual([['Oak', null]]);
});

it('leaves other cells alone when undo is pressed in one that was only opened', () => {
  const { dispatch, leave } = openCell({ value: 'Elm' });
  act(() => void dispatch(updateCell(id, { row: 0, col: 1 }, () => ({ value: 'Oak' }))));
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'z', ctrlKey: true });
  expect(leave()).toEqual([['Elm', 'Oak']]);
});

it.each([
  ['words', 'Oak', /"text":"Oak".*"url":"oak.example.com"/],
  ['another address', 'elm.example.com', /^oak.example.com$/],
  ['a number', '42', /^oak.example.com$/],
])('an address that is pasted over %s becomes their link, or replaces them', (_case, value, stored) => {
  const { leave } = openCell({ value });
  const cell = screen.getByRole('textbox');
  fireEvent.keyDown(cell, { key: 'a', ctrlKey: true });
  fireEvent.paste(cell, {
    clipboardData: { getData: (type: string) => (type === 'text/plain' ? 'oak.example.com' : '') },
  });
  expect(leave()[0][0]).toMatch(stored);
});

it('saves an open cell beside what somebody else has changed meanwhile', () => {
  const { dispatch, read, leave } = openCell({ value: null }, 'mine');
  const written = updateCells(read(), [[0, 1, 0, 1]], () => ({ value: 'theirs' }));
  const tableContent = insertLines(written, 'row', 0, 1);
  act(() => void dispatch({ ...updateElement({ id, changes: { tableContent } }), remote: true }));

  expect(leave()).toEqual([
    [null, null],
    ['mine', 'theirs'],
  ]);
});

it('knows nothing of what somebody else has put into an empty cell behind it', () => {
  const { dispatch, dispatched, read, leave } = openCell({ value: null }, 'mine');
  const tableContent = updateCells(read(), [[0, 0, 0, 0]], () => ({ value: 'theirs' }));
  act(() => void dispatch({ ...updateElement({ id, changes: { tableContent } }), remote: true }));
  leave();
  const tableBase = { cells: [{ row: 0, col: 0, cell: { value: null } }] };
  expect(dispatched.filter(({ sync }) => sync).at(-1)).toMatchObject({ updates: [{ tableBase }] });
});

it.each([
  ['brings the column back for what was typed', 'mine', [['mine', null]]],
  ['lets the column go when nothing was typed', undefined, [[null]]],
])('an open cell whose column somebody else removes %s', (_case, typed, stored) => {
  const { dispatch, read, leave } = openCell({ value: 'old' }, typed);
  const tableContent = removeLines(read(), 'col', [0]);
  act(() => void dispatch({ ...updateElement({ id, changes: { tableContent } }), remote: true }));

  expect(leave()).toEqual(stored);
});
