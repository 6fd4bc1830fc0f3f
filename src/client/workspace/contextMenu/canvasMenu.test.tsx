import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getShownRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { updateElementAcl } from '../../element/actions/elementLoadActions.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { saveSelectionToClipboard } from '../clipboard/clipboardUtils.ts';
import { getCanvasMenuEntries } from './canvasMenuEntries.tsx';

it('offers somebody who may only comment a new comment, and nothing that edits the board', () => {
  const store = createBoardStore({ id: 'a', location: onCanvas('board', 0, 0) });
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }));
  store.dispatch(selectOnlyElements({ ids: ['a'] }));
  store.dispatch(saveSelectionToClipboard('copy'));

  const context = { state: store.getState(), run: store.dispatch, pickColor() {}, location: onCanvas('board', 9, 9) };
  const labels = getShownRows(getCanvasMenuEntries(context)).flatMap((row) =>
    typeof row === 'object' && 'label' in row ? row.label : [],
  );
  expect(labels).toEqual(['Select all', 'New comment', 'Keyboard shortcuts']);
});
