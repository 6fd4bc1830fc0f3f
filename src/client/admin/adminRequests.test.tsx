import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useAdminData } from './adminRequests.ts';

function createRequest() {
  let answer = (_data: string) => {};
  const promise = new Promise<string>((resolve) => {
    answer = resolve;
  });
  return { promise, answer: (data: string) => act(async () => answer(data)) };
}

it('never shows what was loaded for an earlier subject', async () => {
  const requests = { first: createRequest(), slow: createRequest(), last: createRequest() };
  const { first, slow, last } = requests;
  const load = vi.fn((subject: keyof typeof requests) => requests[subject].promise);
  const { result, rerender } = renderHook((subject) => useAdminData((each) => load(each), subject), {
    initialProps: 'first' as keyof typeof requests,
  });
  await first.answer('first');

  rerender('slow');
  expect(result.current).toMatchObject({ data: undefined, loading: true });

  rerender('last');
  await last.answer('last');
  await slow.answer('slow');
  expect(result.current).toMatchObject({ data: 'last', loading: false });
  expect(load).toHaveBeenCalledTimes(3);
});
