import { expect, it, vi } from 'vitest';
import type { Line } from '../bridge.ts';
import { reportStorageFailure } from './storageFailure.ts';

it('tells of a write that has failed, unless another program has the keys', () => {
  vi.useFakeTimers();
  const database = new EventTarget();
  const request = Object.assign(new EventTarget(), { result: database });
  vi.stubGlobal('IDBFactory', { prototype: { open: () => request } });
  const post = vi.fn<Line['post']>();
  reportStorageFailure({ post, listen: vi.fn() });

  IDBFactory.prototype.open('notes');
  request.dispatchEvent(new Event('success'));
  for (const hasFocus of [false, true]) {
    vi.spyOn(document, 'hasFocus').mockReturnValue(hasFocus);
    database.dispatchEvent(new Event('abort'));
    vi.runAllTimers();
    expect(post).toHaveBeenCalledTimes(hasFocus ? 1 : 0);
  }
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
