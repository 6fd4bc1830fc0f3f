import { afterAll, vi } from 'vitest';

// The next file may share this one's modules.
afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
