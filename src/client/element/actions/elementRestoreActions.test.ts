import { afterEach, expect, it, vi } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getLocation, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { fetchedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { moveElements } from './elementMoveActions.ts';
import { getRestorableId, restoreElement } from './elementRestoreActions.ts';
import { moveElementsToTrash } from './elementTrashActions.ts';
import { updateElement } from './elementUpdateActions.ts';

afterEach(() => void vi.useRealTimers());

const column: Partial<QVElement> = { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 80, 0) };

function setUp(location = onCanvas('board', 10, 10)) {
  const store = createBoardStore(
    column,
    { id: 'note', location, content: { textContent: 'Milk' } },
    { id: 'under', location: onCanvas('board', 12, 10) },
    { id: 'other', location: onCanvas('board', 10, 60) },
    { id: 'ring', elementType: 'ANNOTATION', location: onCanvas('board', 8, 8) },
  );
  store.dispatch(fetchedAsyncResource('boards', ['board']));
  const getPlace = () => {
    const { parentId, section, position } = getLocation(store.element('note')) ?? {};
    return [parentId, section, position?.x, position?.y];
  };
  return { ...store, getPlace };
}

it.each([onCanvas('board', 10, 10), inList('column', 3)])('puts what was trashed back at %j', async (location) => {
  const { dispatch, getState, getPlace } = setUp(location);
  const before = getPlace();
  dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: 'note' }));
  expect(getRestorableId(getState(), 'note')).toBe('note');

  expect(await dispatch(restoreElement('note'))).toBe('board');
  expect([getPlace(), getRestorableId(getState(), 'note')]).toEqual([before, undefined]);
});

it('offers what others have thrown away only to the editors by name, and a board to its owner', () => {
  const lie = (boardId: string, addedBy: string, fields?: Partial<QVElement>): Partial<QVElement> => ({
    id: `${boardId} ${addedBy}`,
    location: { parentId: getTrashId(boardId), section: 'TRASH', position: { addedBy } },
    ...fields,
  });
  const hers = { id: 'hers', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } } as const;
  const { getState } = createBoardStore(
    { id: 'bens', elementType: 'BOARD', location: onCanvas('board'), acl: { ben: PERMISSION_VALUES.OWNER } },
    ...[lie('board', 'ben'), lie('bens', 'ada'), lie('bens', 'ben'), lie('bens', 'ben', hers)],
  );
  const offered = ['board ben', 'bens ada', 'bens ben', 'hers'].map((id) => getRestorableId(getState(), id));
  expect(offered).toEqual(['board ben', 'bens ada', undefined, 'hers']);
});

it('goes below what has taken the place meanwhile', async () => {
  vi.useFakeTimers();
  const { dispatch, getPlace } = setUp();
  dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: 'note' }));
  vi.advanceTimersByTime(10);
  dispatch(moveElements({ moves: [{ id: 'other', location: onCanvas('board', 10, 10) }] }));
  await dispatch(restoreElement('note'));
  const [, , x, y] = getPlace();
  expect([x, Number(y) > 12]).toEqual([10, true]);
});

it.each([
  ['ring', 'note'],
  ['note', 'ring'],
])('puts a %s back where it shared the place with a %s that has been edited meanwhile', async (id, editedId) => {
  vi.useFakeTimers();
  const { dispatch, element } = setUp();
  const { x, y } = getPosition(element(id)) ?? {};
  dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: id }));
  vi.advanceTimersByTime(10);
  dispatch(updateElement({ id: editedId, changes: { color: 'RED' } }));
  await dispatch(restoreElement(id));
  expect(getPosition(element(id))).toMatchObject({ x, y });
});
