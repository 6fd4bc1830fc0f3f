import { beforeEach, describe, expect, it, vi } from 'vitest';
import { COMMENTS_ADD } from '#common/comments/commentConstants.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { DAY, MINUTE } from '#common/utils/timeUtil.ts';
import { setCurrentUserToken } from '../../auth/authService.ts';
import { getBoardResource } from '../../element/board/boardSelector.ts';
import { getAllComments } from '../../element/comment/store/commentsSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { getClientIdSelector } from '../../user/clientDataSelector.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { NULL_CLIENT_ID } from '../../user/currentUserConstants.ts';
import {
  asyncResourceFetchError,
  fetchedAsyncResource,
  fetchingAsyncResource,
} from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { isServiceAnswering } from '../appServerConnectionUtil.ts';
import { buildCacheObject } from './cacheObject.ts';
import { restoreCachedReduxState } from './restoreCachedReduxState.ts';

const storage = vi.hoisted(() => ({
  open: vi.fn(async () => {}),
  keys: vi.fn(async () => ['cachedState a']),
  get: vi.fn(),
  del: vi.fn(async () => {}),
}));
vi.mock('../../utils/services/idbKeyval.ts', () => ({ idbKeyval: storage }));

vi.mock('../appServerConnectionUtil.ts');

const textContent = { type: 'doc', content: [] };
const saved = stateAfter(
  setCurrentUser({ _id: 'ada', clientId: '00000a', flags: { clientLocalCache: true } }),
  loadTestElements({ id: 'note', content: { textContent } }),
  fetchedAsyncResource('boards', ['refreshing', 'refused']),
  fetchingAsyncResource('boards', ['refreshing', 'first']),
  asyncResourceFetchError('boards', [{ id: 'refused', code: BOARD_ERROR.ACCESS_DENIED }], 1),
);

const entryAged = (age: number, state = saved) =>
  structuredClone({ ...buildCacheObject(state), timestamp: Date.now() - age });

beforeEach(() => {
  vi.clearAllMocks();
  vi.mocked(isServiceAnswering).mockResolvedValue(true);
  setCurrentUserToken(`.${btoa(JSON.stringify({ _id: 'ada' }))}.`);
});

describe('a snapshot', () => {
  it('brings back the elements and the boards that were held, but not the client id', async () => {
    storage.get.mockResolvedValue(entryAged(90 * DAY));
    const state = createAppStore([], (await restoreCachedReduxState()) ?? undefined).getState();

    expect(getElements(state).toJS()).toEqual(getElements(saved).toJS());
    expect(getElements(state).getIn(['note', 'content', 'textContent'])).toStrictEqual(textContent);
    expect(getClientIdSelector(state)).toBe(NULL_CLIENT_ID);
    expect(['refreshing', 'first', 'refused'].map((id) => getBoardResource(state, id)?.status)).toEqual([
      'STALE',
      undefined,
      undefined,
    ]);
  });

  it('holds what each of several pages knew, and of what both knew the later', async () => {
    const comment = { _id: 'reply', threadId: 'thread', userId: 'ada', text: textContent, createdAt: 1 };
    const user = setCurrentUser({ _id: 'ada', clientId: '00000b', flags: { clientLocalCache: true } });
    const loadShared = (title: string) => loadTestElements({ id: 'shared', elementType: 'BOARD', content: { title } });
    const [earlier, later] = [
      stateAfter(user, loadShared('Old'), fetchedAsyncResource('boards', ['shared', 'keys']), {
        type: COMMENTS_ADD,
        ...comment,
      }),
      stateAfter(user, loadShared('New'), fetchedAsyncResource('boards', ['shared'])),
    ];
    storage.keys.mockResolvedValueOnce(['cachedState a', 'cachedState b']);
    storage.get.mockImplementation(async (key) =>
      key === 'cachedState a' ? entryAged(MINUTE, earlier) : entryAged(0, later),
    );

    const state = createAppStore([], (await restoreCachedReduxState()) ?? undefined).getState();
    expect(['shared', 'keys'].map((id) => getBoardResource(state, id)?.fetched)).toEqual([true, true]);
    expect(getTitle(getElements(state).get('shared'))).toBe('New');
    expect(getAllComments(state)).toEqual({ reply: comment });
  });

  it('is good while the service is away, whichever build has left it', async () => {
    vi.mocked(isServiceAnswering).mockResolvedValue(false);
    storage.get.mockResolvedValue({ ...entryAged(90 * DAY), version: 'the build before' });
    expect(await restoreCachedReduxState()).not.toBeNull();
  });

  it.each([
    ['is cleared', false, 1],
    ['spares the entry that was saved meanwhile', true, 0],
  ])('that is refused %s', async (_name, isReplaced, deletions) => {
    const refused = { ...entryAged(MINUTE), version: 'the build before' };
    storage.get.mockResolvedValueOnce(refused).mockResolvedValue(isReplaced ? entryAged(0) : refused);

    expect(await restoreCachedReduxState()).toBeNull();
    expect(storage.del).toHaveBeenCalledTimes(deletions);
  });
});
