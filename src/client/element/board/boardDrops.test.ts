import { NativeTypes } from 'react-dnd-html5-backend';
import { expect, it } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { fetchedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { buildDropMonitor } from '../dnd/testing/dropMonitor.ts';
import { boardDropTargetConfig } from './boardDropTargetConfig.ts';

const element = (id: string, elementType: ElementType, location: QVElement['location'] = onCanvas('board')) => ({
  id,
  elementType,
  location,
});
const alias = (linkTo: string) => ({ ...element(`to ${linkTo}`, 'ALIAS'), content: { linkTo } });

function setUp() {
  const store = createBoardStore(
    element('outer', 'BOARD'),
    element('column', 'COLUMN', onCanvas('outer')),
    element('inner', 'BOARD', inList('column')),
    element('unread', 'BOARD'),
    { ...element('foreign', 'BOARD', onCanvas('elsewhere')), acl: { ada: 1 } },
    ...['outer', 'inner', 'foreign', 'board'].map(alias),
    element('note', 'CARD'),
    element('line', 'LINE'),
  );
  store.dispatch(fetchedAsyncResource('boards', ['outer', 'inner']));

  function dragOver(targetId: string, ids: string[]) {
    const draggedElements = ids.flatMap((id) => store.element(id) ?? []);
    const monitor = buildDropMonitor({ element: draggedElements[0], draggedElements, draggedElementIds: ids });
    return [{ element: store.element(targetId) ?? {}, getState: store.getState }, monitor] as const;
  }
  return { store, dragOver };
}

it.each([
  ['outer', ['note', 'outer'], false],
  ['to outer', ['outer'], false],
  ['to outer', ['to outer'], false],
  ['to inner', ['outer'], false],
  ['to inner', ['column'], false],
  ['to foreign', ['note'], false],
  ['to board', ['note'], false],
  ['outer', ['line'], false],
  ['outer', ['line', 'note'], true],
  ['outer', ['to outer'], true],
])('"%s" takes %j: %s', (targetId, ids, expected) => {
  expect(boardDropTargetConfig.canDrop?.(...setUp().dragOver(targetId, ids))).toBe(expected);
});

it('takes a quick note on a board beside it, also while a board is open that may only be read', () => {
  const { store, dragOver } = setUp();
  const root = { elementType: 'BOARD', location: undefined } as const;
  store.dispatch(setCurrentUser({ _id: 'ada', quickNotesRootId: 'quick' }));
  store.dispatch(
    loadTestElements(
      { ...root, id: 'board', acl: { ada: PERMISSION_VALUES.READ_ONLY } },
      { ...root, id: 'quick', acl: { ada: PERMISSION_VALUES.OWNER } },
      element('shelf', 'BOARD', inList('quick')),
      element('idea', 'CARD', inList('quick')),
    ),
  );
  expect(boardDropTargetConfig.canDrop?.(...dragOver('shelf', ['idea']))).toBe(true);
});

it.each([
  ['to inner', 'inner', 'CANVAS'],
  ['outer', 'outer', 'INBOX'],
  ['unread', 'unread', 'INBOX'],
])('a note dropped on "%s" goes to %s, section %s', (targetId, parentId, section) => {
  const result = boardDropTargetConfig.drop(...setUp().dragOver(targetId, ['note']), {} as HTMLElement);
  expect(result?.location).toMatchObject({ parentId, section });
});

it('puts files from outside into the inbox, also of an empty board', () => {
  const [props] = setUp().dragOver('to inner', []);
  const monitor = buildDropMonitor({}, { getItemType: () => NativeTypes.FILE });
  const result = boardDropTargetConfig.drop(props, monitor, {} as HTMLElement);
  expect(result?.location).toMatchObject({ parentId: 'inner', section: 'INBOX' });
});

it('never moves a board inside itself, whoever asks', () => {
  const { store } = setUp();
  store.dispatch(moveElements({ moves: ['outer', 'note'].map((id) => ({ id, location: onCanvas('inner') })) }));
  expect(['outer', 'note'].map((id) => getParentId(store.element(id)))).toEqual(['board', 'inner']);
});
