import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useAdminData } from './adminRequests.ts';

function createRequest() {
  let answer = (_data: string) => {};
  const promise = new Promise<string>((resolve) => {
    answer = resolve;
  });
  return { load: () => promise, answer: (data: string) => act(async () => answer(data)) };
}

it('never shows what was loaded for an earlier subject', async () => {
  const [first, slow, last] = [createRequest(), createRequest(), createRequest()];
  const { result, rerender } = renderHook((load) => useAdminData(load), { initialProps: first.load });
  await first.answer('first');

  rerender(slow.load);
  expect(result.current).toMatchObject({ data: undefined, loading: true });

  rerender(last.load);
  await last.answer('last');
  await slow.answer('slow');
  expect(result.current).toMatchObject({ data: 'last', loading: false });
});
