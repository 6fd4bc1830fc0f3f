import { expect, it, vi } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { updateElement } from '../element/actions/elementUpdateActions.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { undoAction } from '../utils/undoRedo/undoRedoActions.ts';
import { UndoNotice } from '../utils/undoRedo/undoRedoConstants.ts';
import { selectUndoNotice } from '../utils/undoRedo/undoRedoSelector.ts';
import { copyTemplateBoardContents } from './templateActions.ts';

vi.mock('../utils/services/http/http.ts', () => ({ http: async () => ({ headers: {}, data: { elements: {} } }) }));
vi.mock('../utils/socket/saveCheck.ts', async (load) => ({
  ...(await load<object>()),
  waitForEditsSaved: () => async () => true,
}));

it('says once that the use of a template cannot be undone, before an undo goes back past it', async () => {
  const { dispatch, getState, element } = createBoardStore(
    { id: 'new', elementType: 'BOARD', location: onCanvas('board'), content: {} },
    { id: 'week', elementType: 'BOARD', location: onCanvas('board'), content: {} },
  );
  const press = () => {
    dispatch(undoAction());
    return [getTitle(element('new')) ?? '', selectUndoNotice(getState())];
  };
  const name = (title: string) => dispatch(updateElement({ id: 'new', changes: { title } }));

  name('Kitchen');
  await dispatch(copyTemplateBoardContents('week', 'new', { x: 0, y: 0 }));
  name('Bath');
  expect(press()).toEqual(['Kitchen', null]);
  expect(press()).toEqual(['Kitchen', UndoNotice.TEMPLATE]);
  expect(press()).toEqual(['', null]);
});
