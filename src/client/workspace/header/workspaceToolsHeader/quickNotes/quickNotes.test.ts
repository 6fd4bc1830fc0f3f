import { expect, it } from 'vitest';
import { attachmentSetData } from '#client/element/attachments/attachmentActions.ts';
import { buildDropMonitor } from '#client/element/dnd/testing/dropMonitor.ts';
import { selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { deleteSelectedElements } from '#client/workspace/shortcuts/elementShortcutActions.ts';
import { commentsLoad } from '#common/comments/commentActions.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElementRecord, inList } from '#common/elements/testing/elementBuilder.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { quickNotesButtonTarget, quickNotesCanDrop } from './quickNotesDrop.ts';
import { getNewQuickNotesCountSelector, getQuickNotesChildIds, getQuickNotesMatchIds } from './quickNotesSelector.ts';

function storeWithQuickNotes(...notes: Partial<QVElement>[]) {
  const store = createBoardStore(
    { id: 'quick', elementType: 'BOARD', location: undefined },
    ...notes.map((note) => ({ location: inList('quick'), ...note })),
  );
  store.dispatch(setCurrentUser({ _id: 'ada', quickNotesRootId: 'quick', lastCheckedQuickNotes: 100 }));
  return store;
}

it.each([
  ['CARD', 'iPhone app', 101, 1],
  ['CARD', 'iPhone app', 100, 0],
  ['CARD', 'Desktop web', 101, 0],
  ['TASK', 'iPhone app', 101, 0],
] as const)(
  'after a look at 100, a %s from "%s" made at %i counts as %i new',
  (elementType, platform, createdTime, count) => {
    const store = storeWithQuickNotes({ id: 'note', elementType, meta: { platform, createdTime } });
    expect(getNewQuickNotesCountSelector(store.getState())).toBe(count);
  },
);

it('lists a picture once its file is stored', () => {
  const store = storeWithQuickNotes(
    { id: 'uploading', elementType: 'IMAGE' },
    { id: 'stored', elementType: 'IMAGE', content: { image: { original: 'https://files.test/tree.png' } } },
    { id: 'note' },
  );
  expect(getQuickNotesChildIds(store.getState()).toSorted()).toEqual(['note', 'stored']);
});

it('lists a picture that this device is still sending, and a copy of it', () => {
  const { dispatch, getState } = storeWithQuickNotes(
    ...['sending', 'copy'].map((id) => ({ id, elementType: 'IMAGE' as const, content: { uploadId: 'photo' } })),
  );
  dispatch(attachmentSetData('sending', { dataUri: 'data:photo' }));
  expect(getQuickNotesChildIds(getState()).toSorted()).toEqual(['copy', 'sending']);
});

it('finds a phrase among the quick notes and their comments only', () => {
  const says = (text: string) => ({ textContent: convertSimpleStringToTiptapContent(text) });
  const comment = { _id: 'cm', threadId: 'talk', userId: 'bo', text: says('Oak saplings?').textContent, createdAt: 1 };
  const store = storeWithQuickNotes(
    { id: 'talk', elementType: 'COMMENT_THREAD' },
    { id: 'hit', content: says('Buy oak saplings') },
    { id: 'miss', content: says('Saplings of oak') },
    { id: 'elsewhere', content: says('oak saplings'), location: inList('board') },
  );
  store.dispatch(commentsLoad({ comments: { cm: comment } }));
  expect(getQuickNotesMatchIds(store.getState(), 'oak saplings').sort()).toEqual(['hit', 'talk']);
});

it.each([
  [['CARD', 'LINE'], true, true],
  [['CARD', 'BOARD'], false, true],
  [['TASK'], true, true],
  [['LINE'], false, false],
  [['COLUMN'], false, false],
] as const)('a drag of %j is taken by the list: %s, by the button: %s', (types, byList, byButton) => {
  const monitor = buildDropMonitor({
    draggedElements: types.map((elementType) => buildElementRecord({ elementType })),
  });
  expect(quickNotesCanDrop({ isEditable: true }, monitor)).toBe(byList);
  expect(quickNotesButtonTarget.canDrop?.({ rootId: 'quick' }, monitor)).toBe(byButton);
});

it.each([
  ['may only be read', PERMISSION_VALUES.READ_ONLY],
  ['is shared', PERMISSION_VALUES.FULL_ACCESS],
])('deletes a quick note into the own trash while the board in view %s', (_case, value) => {
  const { dispatch, element } = createBoardStore(
    { id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: value } },
    { id: 'quick', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } },
    { id: 'note', location: inList('quick'), content: { textContent: 'Private' } },
  );
  dispatch(setCurrentUser({ _id: 'ada', quickNotesRootId: 'quick' }));

  dispatch(selectOnlyElements({ ids: ['note'] }));
  dispatch(deleteSelectedElements());

  expect(getParentId(element('note'))).toBe('quick-trash');
});
