import { act, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { http } from '../../utils/services/http/http.ts';
import { fetchUsersById } from '../userService.ts';
import { useUserRefetch } from './useUserRefetch.ts';

vi.mock('../../utils/services/http/http.ts');
vi.mock('../../analytics/errorReporting.ts');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('asks for a failing user at once, twice after half a minute, and then only for a new view', async () => {
  vi.mocked(http).mockRejectedValue(new Error('Network Error'));
  const store = createAppStore([createThunkMiddleware()]);
  const show = () =>
    renderHook(() => useUserRefetch('bob'), {
      wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
    });

  async function requestsAfter(time: number) {
    await act(() => vi.advanceTimersByTimeAsync(time));
    return vi.mocked(http).mock.calls.length;
  }

  const view = show();
  await act(() => store.dispatch(fetchUsersById(['bob'])));
  expect(await requestsAfter(0)).toBe(2);
  expect(await requestsAfter(29 * SECOND)).toBe(2);
  expect(await requestsAfter(2 * SECOND)).toBe(3);
  expect(await requestsAfter(31 * SECOND)).toBe(4);
  expect(await requestsAfter(6 * MINUTE)).toBe(4);

  view.unmount();
  show();
  expect(await requestsAfter(0)).toBe(5);
  expect(await requestsAfter(6 * MINUTE)).toBe(5);
});
