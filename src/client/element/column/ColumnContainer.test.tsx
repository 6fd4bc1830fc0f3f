import { act } from '@testing-library/react';
import { DndProvider } from 'react-dnd';
import { HTML5Backend } from 'react-dnd-html5-backend';
import { expect, it } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { editElement } from '../actions/elementEditActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { Element } from '../Element.tsx';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { initialiseElementTypes } from '../initialiseElementTypes.ts';

it.each(['note', 'task'])('ends the editing of a %s that a collapsing column hides', (id) => {
  initialiseElementTypes();
  const { store } = renderWithStores(
    <DndProvider backend={HTML5Backend}>
      <Element elementId="column" currentBoardId="board" gridSize={10} />
    </DndProvider>,
    loadTestElements(
      { id: 'column', elementType: 'COLUMN', location: onCanvas('board') },
      { id: 'note', location: inList('column', 0) },
      { id: 'list', elementType: 'TASK_LIST', location: inList('column', 1) },
      { id: 'task', elementType: 'TASK', location: inList('list') },
    ),
  );
  act(() => void store.dispatch(editElement({ id })));
  expect(getCurrentlyEditingId(store.getState())).toBe(id);
  act(() => void store.dispatch(updateElement({ id: 'column', changes: { collapsed: true } })));
  expect(getCurrentlyEditingId(store.getState())).toBeNull();
});
