import { render, screen } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { buildElementRecord, inList } from '#common/elements/testing/elementBuilder.ts';
import { getInboxState } from '#common/elements/utils/elementPropertyUtils.ts';
import { buildDropMonitor } from '../element/dnd/testing/dropMonitor.ts';
import { selectElements } from '../element/selection/selectionActions.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { undoAction } from '../utils/undoRedo/undoRedoActions.ts';
import { InboxErrorBoundary } from './InboxErrorBoundary.tsx';
import { closeInbox, openInbox } from './inboxActions.ts';
import { inboxCanDrop } from './inboxCanDrop.ts';
import { getInboxReturnState, saveInboxReturnState } from './inboxReturnStateService.ts';

it.each([
  [['LINE', 'CARD'], true, true],
  [['LINE', 'ANNOTATION', 'COMMENT_THREAD'], true, false],
  [['CARD'], false, false],
] as const)('a drag of %j onto an inbox that is editable (%s) is taken: %s', (types, isEditable, isTaken) => {
  const draggedElements = types.map((elementType) => buildElementRecord({ elementType, content: { collapsed: true } }));
  expect(inboxCanDrop({ isEditable }, buildDropMonitor({ draggedElements }))).toBe(isTaken);
});

it('opens without a step to undo, and lets go of its selected elements when it closes', () => {
  const store = createBoardStore(
    { id: 'unsorted', location: inList('board') },
    { id: 'column', elementType: 'COLUMN', location: inList('board') },
    { id: 'nested', location: inList('column') },
    { id: 'placed' },
  );
  store.dispatch(openInbox('board'));
  store.dispatch(undoAction());
  expect(getInboxState(store.element('board'))).toBe('OPEN');

  store.dispatch(selectElements({ ids: ['unsorted', 'nested', 'placed'] }));
  store.dispatch(closeInbox('board'));
  expect(getInboxState(store.element('board'))).toBe('CLOSED');
  expect(store.selectedIds()).toEqual(['placed']);
});

it('shows its own failure, with the board and the error to copy', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const Broken = () => {
    throw new Error('No list');
  };
  render(
    <InboxErrorBoundary currentBoardId="garden">
      <Broken />
    </InboxErrorBoundary>,
  );
  expect(screen.getByRole('heading').textContent).toBe('Something went wrong in Unsorted Notes');
  expect(screen.getByLabelText<HTMLTextAreaElement>('Error details').value).toMatch(
    /^The inbox for board "garden" could not be rendered\.\n\nTimestamp: .+\nError: Error: No list\nStack: /,
  );
});

describe('the return state', () => {
  const place = { scrollTop: 40, height: 900 };
  beforeEach(() => sessionStorage.clear());

  it('is kept for the hundred boards that were left last', () => {
    for (let board = 0; board < 100; board++) saveInboxReturnState(`board ${board}`, place);
    saveInboxReturnState('board 0', place);
    saveInboxReturnState('board 100', place);
    expect(['board 0', 'board 1', 'board 2'].map(getInboxReturnState)).toEqual([place, undefined, place]);
  });

  it('starts anew over stored text that cannot be read', () => {
    sessionStorage.setItem('quorvine.returnState.inbox', '{');
    expect(getInboxReturnState('garden')).toBeUndefined();
    saveInboxReturnState('garden', place);
    expect(getInboxReturnState('garden')).toEqual(place);
  });
});
