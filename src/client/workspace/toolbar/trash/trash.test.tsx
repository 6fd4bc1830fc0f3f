import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { waitForEditsSaved } from '#client/utils/socket/saveCheck.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement, inList } from '#common/elements/testing/elementBuilder.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { emptyTrash, fetchNextPageOfTrash, fetchTrash } from './store/trashActions.ts';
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

it('finds a column by what lies in it', () => {
  const { getState } = setUp(
    trashed('column', 2, { elementType: 'COLUMN', content: { title: 'Plants' } }),
    { id: 'child', location: inList('column', 0), content: { textContent: 'Red MAPLE' } },
    trashed('note', 1),
  );
  const entries = getTrashEntries(getState(), 'PERSONAL');
  expect(findTrashEntries(getState(), entries, 'maple').map(({ elementId }) => elementId)).toEqual(['column']);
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
