import { expect, it } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { type ContextMenuRows, getShownRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { updateElementAcl } from '../../testing/elementActions.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { saveSelectionToClipboard } from '../clipboard/clipboardUtils.ts';
import { getBoardMenuEntries } from './boardMenuEntries.ts';
import { getCanvasMenuEntries } from './canvasMenuEntries.tsx';
import { prepareMenu } from './menuOpening.ts';

const getLabels = (rows: ContextMenuRows) =>
  getShownRows(rows).flatMap((row) => (typeof row === 'object' && 'label' in row ? row.label : []));

it('offers somebody who may only comment a new comment, and nothing that edits the board', () => {
  const store = createBoardStore({ id: 'a', location: onCanvas('board', 0, 0) });
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }));
  store.dispatch(selectOnlyElements({ ids: ['a'] }));
  store.dispatch(saveSelectionToClipboard('copy'));

  const context = { state: store.getState(), run: store.dispatch, pickColor() {}, location: onCanvas('board', 9, 9) };
  expect(getLabels(getCanvasMenuEntries(context))).toEqual(['Select all', 'New comment', 'Keyboard shortcuts']);
});

it.each([
  ['quick notes', 'quick', false],
  ['the inbox', 'board', true],
])('offers a new board in %s: %s, %s', (_name, parentId, isOffered) => {
  const store = createBoardStore({ id: 'quick', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } });
  store.dispatch(setCurrentUser({ _id: 'ada', quickNotesRootId: 'quick' }));
  const context = { state: store.getState(), run: store.dispatch, pickColor() {}, location: inList(parentId) };
  const labels = getLabels(getCanvasMenuEntries(context));
  expect(labels).toContain('New note');
  expect(labels.includes('New board')).toBe(isOffered);
});

const EDITING_ENTRIES = ['Rename', 'Change Board Background...'];

it.each([
  ['owns it', PERMISSION_VALUES.OWNER, [...EDITING_ENTRIES, 'Convert to template', 'Move to trash']],
  [
    'may edit it, but not the board around it',
    PERMISSION_VALUES.FULL_ACCESS,
    [...EDITING_ENTRIES, 'Convert to template', 'Leave this board', 'Report inappropriate content'],
  ],
  ['only reads it', PERMISSION_VALUES.READ_ONLY, ['Leave this board', 'Report inappropriate content']],
])("a board's own menu is made for who %s", (_name, permission, expected) => {
  const store = createBoardStore({ id: 'inner', elementType: 'BOARD', location: onCanvas('board', 0, 0) });
  if (permission !== PERMISSION_VALUES.OWNER) store.dispatch(updateElementAcl({ id: 'board', acl: {} }));
  store.dispatch(updateElementAcl({ id: 'inner', acl: { ada: permission } }));
  store.dispatch(currentBoardIdSet({ boardId: 'inner' }));
  expect(getLabels(getBoardMenuEntries({ state: store.getState(), run: store.dispatch, pickColor() {} }))).toEqual(
    expected,
  );
});

it('opens by key at the card that has the focus, though Firefox names the corner of the canvas', () => {
  const store = createBoardStore({ id: 'a', location: onCanvas('board', 0, 0) });
  document.body.innerHTML = '<div class="CanvasViewport"><p data-element-id="a" tabindex="-1"></p></div>';
  const target = document.querySelector('p');
  Object.assign(target ?? {}, { getBoundingClientRect: () => ({ x: 80, y: 60, width: 20, height: 10 }) });
  const open = () => {
    const event = new MouseEvent('contextmenu', { clientX: 7, clientY: 1 });
    Object.defineProperty(event, 'target', { value: target });
    return store.dispatch(prepareMenu(event))?.position;
  };
  expect(open(), 'by a click beside a thin line').toEqual({ x: 7, y: 1 });
  target?.focus();
  expect(open()).toEqual({ x: 90, y: 65 });
});
