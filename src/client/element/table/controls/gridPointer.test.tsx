import { expect, test, vi } from 'vitest';
import { followPointer } from './gridPointer.ts';

test('a drag whose button was released over the frame of another site does not go on', () => {
  const [onMove, onEnd] = [vi.fn(), vi.fn()];
  followPointer({ onMove, onEnd });
  for (const buttons of [1, 0, 0]) window.dispatchEvent(new PointerEvent('pointermove', { buttons }));
  expect(onMove).toHaveBeenCalledOnce();
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(true);
});
