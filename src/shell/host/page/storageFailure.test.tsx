import { expect, it, vi } from 'vitest';
import type { Line } from '../bridge.ts';
import { reportStorageFailure } from './storageFailure.ts';

it('tells again and again of a write that has failed, unless another program has the keys', () => {
  vi.useFakeTimers();
  const database = new EventTarget();
  const request = Object.assign(new EventTarget(), { result: database });
  vi.stubGlobal('IDBFactory', { prototype: { open: () => request } });
  const post = vi.fn<Line['post']>();
  reportStorageFailure({ post, listen: vi.fn() });

  IDBFactory.prototype.open('notes');
  request.dispatchEvent(new Event('success'));
  for (const [hasFocus, failure] of [
    [false, 'abort'],
    [true, 'abort'],
    [true, 'close'],
  ] as const) {
    vi.spyOn(document, 'hasFocus').mockReturnValue(hasFocus);
    post.mockClear();
    database.dispatchEvent(new Event(failure));
    vi.advanceTimersByTime(200);
    expect(post).toHaveBeenCalledTimes(hasFocus ? 2 : 0);
    vi.runAllTimers();
  }
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
