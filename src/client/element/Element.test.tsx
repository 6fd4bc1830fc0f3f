import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { registerCard } from '#common/cards/index.ts';
import { registerColumn } from '#common/columns/index.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { inList } from '#common/elements/testing/elementBuilder.ts';
import { plainViews } from '#common/elements/testing/plainViews.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { manuallyReportError } from '../analytics/errorReporting.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { updateElement } from './actions/elementUpdateActions.ts';
import { Element, type ElementProps } from './Element.tsx';
import { getCurrentlyEditingId } from './editing/currentlyEditingSelector.ts';
import type { ElementContainerProps, ElementViewProps } from './elementViewTypes.ts';
import { getSelectedElementIds } from './selection/selectedElementsSelector.ts';

vi.mock('../analytics/errorReporting.ts');

let drawnIds: string[] = [];

function TestCard({
  elementId,
  element,
  elementEvents,
  startEditing,
}: ElementViewProps & Partial<ElementContainerProps>) {
  drawnIds.push(elementId);
  if (getTitle(element) === 'broken') throw new Error('Cannot draw');
  return (
    <div data-testid={elementId} {...elementEvents}>
      <button type="button" onClick={() => startEditing?.({ editorId: `${elementId}-CARD`, editorKey: 'CARD' })}>
        edit {elementId}
      </button>
    </div>
  );
}

const TestColumn = ({ elementEvents, currentBoardId, gridSize, permissions }: ElementContainerProps) => (
  <div data-testid="column" {...elementEvents}>
    <Element elementId="inner" inList="in-list-column" {...{ currentBoardId, gridSize, permissions }} />
  </div>
);

beforeEach(() => {
  vi.clearAllMocks();
  registerCard({ ...plainViews, containerComponent: TestCard, presentationalComponent: TestCard });
  registerColumn({ ...plainViews, containerComponent: TestColumn });
});

function renderBoard(props: Partial<ElementProps> = {}) {
  const shared = { currentBoardId: 'board', gridSize: 10, permissions: PERMISSION_VALUES.OWNER, ...props };
  const { store } = renderWithStores(
    ['a', 'b', 'c', 'column', 'unknown', 'missing'].map((id) => <Element key={id} elementId={id} {...shared} />),
    loadTestElements(
      { id: 'a' },
      { id: 'b' },
      { id: 'c' },
      { id: 'column', elementType: ElementType.COLUMN_TYPE },
      { id: 'inner', location: inList('column') },
      { id: 'unknown', elementType: ElementType.SKELETON_ELEMENT_TYPE },
    ),
  );
  drawnIds = [];
  return {
    store,
    user: userEvent.setup(),
    selection: () => getSelectedElementIds(store.getState()).toArray(),
    editedId: () => getCurrentlyEditingId(store.getState()),
  };
}

const view = (id: string) => screen.getByTestId(id);

describe('the pointer', () => {
  it('selects one element, and adds or removes others with the command key', async () => {
    const { user, selection } = renderBoard();
    await user.click(view('c'));
    await user.click(view('a'));
    await user.keyboard('{Control>}');
    await user.click(view('b'));
    expect(selection()).toEqual(['a', 'b']);

    await user.click(view('a'));
    expect(selection()).toEqual(['b']);
  });

  it('selects nothing by a click whose mouse down was meant for an element inside', () => {
    const { selection } = renderBoard();
    fireEvent.mouseDown(view('column'));
    fireEvent.mouseDown(view('inner'));
    fireEvent.click(view('column'));
    expect(selection()).toEqual([]);
  });

  it('selects by the right button, but keeps a selected container', async () => {
    const { user, selection } = renderBoard();
    await user.pointer({ keys: '[MouseRight]', target: view('column') });
    await user.pointer({ keys: '[MouseRight]', target: view('inner') });
    expect(selection()).toEqual(['column']);
  });

  it('ends editing by a press on the element beside its editor', async () => {
    const { user, editedId } = renderBoard();
    await user.click(screen.getByText('edit a'));
    expect(editedId()).toBe('a');

    fireEvent.mouseDown(view('a'));
    expect(editedId()).toBeNull();
  });

  it.each([
    ['read', PERMISSION_VALUES.READ_ONLY, []],
    ['give feedback', PERMISSION_VALUES.READ_AND_FEEDBACK, ['a']],
  ])('starts no editing for somebody who may only %s', async (_right, permissions, selected) => {
    const { user, selection, editedId } = renderBoard({ permissions });
    await user.click(screen.getByText('edit a'));
    expect([selection(), editedId()]).toEqual([selected, null]);
  });
});

it('redraws only the elements that selecting, editing or a change concerns', async () => {
  const { store, user } = renderBoard();
  await user.click(screen.getByText('edit a'));
  act(() => void store.dispatch(updateElement({ id: 'a', changes: { title: 'Typed' } })));
  expect(new Set(drawnIds)).toEqual(new Set(['a']));

  drawnIds = [];
  await user.click(view('b'));
  expect(drawnIds).toEqual(['a', 'b']);
});

it.each([
  ['does not report it from a read-only copy', true, 0],
  ['reports it once, however often the element is drawn', false, 1],
])('keeps a failure to the place of its element, and %s', (_case, isPresentational, reportCount) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  function renderBrokenBoard() {
    const { store } = renderBoard({ isPresentational });
    act(() => void store.dispatch(updateElement({ id: 'a', changes: { title: 'broken' } })));
  }
  renderBrokenBoard();
  cleanup();
  renderBrokenBoard();

  expect(screen.getByRole('alert').textContent).toContain('Something went wrong within this card');
  expect(screen.getByLabelText<HTMLTextAreaElement>('Error details').value).toMatch(/^Element ID: a\nError: /);
  expect(view('b')).toBeTruthy();
  expect(vi.mocked(manuallyReportError).mock.calls.map(([report]) => report.custom?.elementId)).toEqual(
    Array(reportCount).fill('a'),
  );
});
