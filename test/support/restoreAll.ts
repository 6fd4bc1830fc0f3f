import { afterAll, vi } from 'vitest';
import './patience.ts';

// The next file may share this one's modules.
afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
