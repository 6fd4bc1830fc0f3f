import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { moveElementsToTrash } from '#client/element/actions/elementTrashActions.ts';
import { getSelectedElementIds } from '#client/element/selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getIsInboxOpen } from '#client/inbox/inboxSelector.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { NO_CONNECTION_TEXT } from '#client/utils/errorUtil.ts';
import { fetchedAsyncResource } from '#client/utils/services/http/asyncResource/asyncResourceActions.ts';
import { waitForEditsSaved } from '#client/utils/socket/saveCheck.ts';
import { undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { commentsLoad } from '#common/comments/commentActions.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getElementType, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { TrashTabContent } from './popup/TrashTabContent.tsx';
import { emptyTrash, fetchNextPageOfTrash, fetchTrash, restoreFromPanel } from './store/trashActions.ts';
import { findTrashEntries, getIsClearingTrash, getTrashEntries } from './store/trashSelector.ts';
import { emptyTrashService, fetchTrashService } from './store/trashService.ts';
import type { TrashTab } from './trashConstants.ts';

vi.mock('./store/trashService.ts');
vi.mock('#client/utils/socket/saveCheck.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  waitForEditsSaved: vi.fn(),
}));

beforeEach(() => void vi.mocked(waitForEditsSaved).mockReturnValue(async () => true));
afterEach(() => vi.resetAllMocks());

const trashed = (id: string, addedDate: number, fields: Partial<QVElement> = {}, addedBy?: string) => ({
  id,
  content: { textContent: id },
  ...fields,
  location: { parentId: 'board-trash', section: 'TRASH', position: { addedDate, addedBy } } as const,
});

const pageOf = (element: Partial<QVElement> & { id: string }) => ({
  elements: { [element.id]: buildElement(element) },
  comments: {},
  hasOlderTrash: false,
});

const NO_PAGE = { elements: {}, comments: {}, hasMore: false, hasOlderTrash: false };

function setUp(...elements: Partial<QVElement>[]) {
  const store = createBoardStore(...elements);
  const listed = (tab: TrashTab = 'PERSONAL') =>
    getTrashEntries(store.getState(), tab).map(({ elementId }) => elementId);
  return { ...store, listed };
}

it('lists what somebody could want back, newest first under its day, apart from what others trashed', () => {
  const { listed, getState } = setUp(
    trashed('old', DAY, {}, 'ada'),
    trashed('blank', DAY, { content: {} }),
    trashed('bare column', DAY, { elementType: 'COLUMN', content: { title: 'New Column' } }),
    trashed('column', 3 * DAY, { elementType: 'COLUMN', content: { title: 'New Column' } }),
    { id: 'child', location: inList('column', 0) },
    trashed('tile', 3 * DAY + 1, { elementType: 'BOARD', content: {} }),
    trashed('silent thread', DAY, { elementType: 'COMMENT_THREAD' }),
    trashed('theirs', DAY, {}, 'bob'),
  );
  expect([listed(), listed('OTHERS')]).toEqual([['tile', 'column', 'old'], ['theirs']]);
  const [tile, column, old] = getTrashEntries(getState(), 'PERSONAL').map(({ day }) => day);
  expect([tile === column, column === old]).toEqual([true, false]);
});

it('finds a column by what lies in it, and a thread by its comments', () => {
  const { getState, dispatch } = setUp(
    trashed('thread', 3, { elementType: 'COMMENT_THREAD', content: {} }),
    trashed('column', 2, { elementType: 'COLUMN', content: { title: 'Plants' } }),
    { id: 'child', location: inList('column', 0), content: { textContent: 'Red MAPLE' } },
    trashed('note', 1),
  );
  const comment = { _id: 'comment', threadId: 'thread', userId: 'ada', text: 'Which maple?', createdAt: 1 };
  dispatch(commentsLoad({ comments: { comment } }));
  const entries = getTrashEntries(getState(), 'PERSONAL');
  const found = findTrashEntries(getState(), entries, 'maple').map(({ elementId }) => elementId);
  expect(found).toEqual(['thread', 'column']);
});

it('holds back what is older than the pages fetched, and stops asking after the last page', async () => {
  const { listed, dispatch } = setUp(trashed('old', 1), trashed('new', 9));
  const service = vi.mocked(fetchTrashService);
  service.mockResolvedValueOnce({ ...pageOf(trashed('new', 9)), hasMore: true, earliestTimestamp: 5 });
  service.mockResolvedValueOnce({ ...pageOf(trashed('old', 1)), hasMore: false, earliestTimestamp: 1 });

  await dispatch(fetchTrash({ tab: 'PERSONAL' }));
  expect(listed()).toEqual(['new']);
  await dispatch(fetchNextPageOfTrash({ tab: 'PERSONAL' }));
  await dispatch(fetchNextPageOfTrash({ tab: 'PERSONAL' }));
  expect(listed()).toEqual(['new', 'old']);
  expect(service.mock.calls.map(([{ before }]) => before)).toEqual([undefined, 5]);
});

it('lists nothing that the service no longer has, but for what was trashed meanwhile', async () => {
  const { listed, dispatch } = setUp(trashed('old', 1), trashed('gone', 6), trashed('new', 9));
  vi.mocked(fetchTrashService).mockImplementation(async () => {
    dispatch(loadTestElements(trashed('just now', 10)));
    return { ...pageOf(trashed('new', 9)), hasMore: true, earliestTimestamp: 5 };
  });
  await dispatch(fetchTrash({ tab: 'PERSONAL' }));
  expect(listed()).toEqual(['just now', 'new']);
});

it('keeps a board that is open by its link, although the trash holds a shortcut to it', async () => {
  const { dispatch, element } = setUp({ id: 'linked', elementType: 'BOARD' });
  const elements = { linked: { _id: 'linked', elementType: 'SKELETON' as const } };
  vi.mocked(fetchTrashService).mockResolvedValue({ ...NO_PAGE, elements });
  await dispatch(fetchTrash({ tab: 'PERSONAL' }));
  expect(getElementType(element('linked'))).toBe('BOARD');
});

it('forgets its own trash once the service has emptied it, and not before', async () => {
  const { listed, dispatch, getState, element } = setUp(trashed('mine', 1), trashed('theirs', 1, {}, 'bob'));
  vi.mocked(emptyTrashService).mockRejectedValueOnce(new Error('offline'));
  vi.mocked(fetchTrashService).mockResolvedValue(NO_PAGE);

  expect([await dispatch(emptyTrash()), listed(), getIsClearingTrash(getState())]).toEqual([false, ['mine'], false]);
  expect([await dispatch(emptyTrash()), element('mine'), listed('OTHERS')]).toEqual([true, undefined, ['theirs']]);
});

it('keeps nothing of a page that came while the service emptied it', async () => {
  const { listed, dispatch } = setUp(trashed('first', 9));
  vi.mocked(fetchTrashService)
    .mockResolvedValueOnce({ ...pageOf(trashed('second', 5)), hasMore: true, earliestTimestamp: 5 })
    .mockResolvedValue(NO_PAGE);
  vi.mocked(emptyTrashService).mockImplementation(() => dispatch(fetchTrash({ tab: 'PERSONAL' })) as never);

  await dispatch(emptyTrash());
  await vi.waitFor(() => expect(listed()).toEqual([]));
});

it('is not emptied while a restore may still be unsent', async () => {
  const { dispatch } = setUp(trashed('mine', 1));
  vi.mocked(waitForEditsSaved).mockReturnValue(async () => false);

  expect(await dispatch(emptyTrash())).toBe(false);
  expect(emptyTrashService).not.toHaveBeenCalled();
});

it('says that there is no connection while the last edits wait for one', async () => {
  vi.mocked(waitForEditsSaved).mockReturnValue(async () => false);
  renderWithStores(<TrashTabContent tab="PERSONAL" currentBoardId="board" />, setCurrentUser({ _id: 'ada' }));
  expect((await screen.findByRole('alert')).textContent).toContain(NO_CONNECTION_TEXT);
});

it('puts back all that is selected there, in one step, and opens the list in which something of it lies', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { dispatch, element, getState, selectedIds } = setUp(
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 10, 10), content: { title: 'Plants' } },
    { id: 'in column', location: inList('column'), content: { textContent: 'Oak' } },
    { id: 'in inbox', location: inList('board'), content: { textContent: 'Fig' } },
  );
  const ids = ['in column', 'column', 'in inbox'];
  const listPlaces = () => ids.map((id) => getParentId(element(id)));
  dispatch(fetchedAsyncResource('boards', ['board']));
  for (const elementId of ids) {
    dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId }));
    vi.advanceTimersByTime(1000);
  }
  const inTrash = listPlaces();
  expect(new Set(inTrash)).toEqual(new Set(['board-trash']));
  expect(getIsInboxOpen(getState())).toBe(false);

  dispatch(selectOnlyElements({ ids }));
  await dispatch(restoreFromPanel('in column'));
  expect(listPlaces()).toEqual(['column', 'board', 'board']);
  expect(selectedIds().sort()).toEqual(ids.toSorted());
  expect(getIsInboxOpen(getState())).toBe(true);
  dispatch(undoAction());
  expect(listPlaces()).toEqual(inTrash);
});

it('keeps the selection at a press on "Restore", and drops it at one beside the elements', async () => {
  vi.mocked(fetchTrashService).mockReturnValue(new Promise(() => {}));
  const { store } = renderWithStores(
    <TrashTabContent tab="PERSONAL" currentBoardId="board" />,
    setCurrentUser({ _id: 'ada' }),
    loadTestElements(trashed('a', 1, {}, 'ada'), trashed('b', 2, {}, 'ada')),
  );
  const countAfterPress = (target: Element) => {
    fireEvent.mouseDown(target);
    return getSelectedElementIds(store.getState()).size;
  };
  const [button] = await screen.findAllByRole('button', { name: 'Restore' });
  act(() => store.dispatch(selectOnlyElements({ ids: ['a', 'b'] })));
  expect([button, screen.getByRole('heading')].map(countAfterPress)).toEqual([2, 0]);
});

it('draws a page that has come little by little', () => {
  vi.mocked(fetchTrashService).mockReturnValue(new Promise(() => {}));
  const { store } = renderWithStores(
    <TrashTabContent tab="PERSONAL" currentBoardId="board" />,
    setCurrentUser({ _id: 'ada' }),
  );
  const elements = Array.from({ length: 30 }, (_, order) => trashed(`note ${order}`, order, {}, 'ada'));
  act(() => void store.dispatch(loadTestElements(...elements)));
  expect(screen.getAllByRole('button', { name: 'Restore' })).toHaveLength(10);
});
