import { cleanup, configure } from '@testing-library/react';
import { afterEach, vi } from 'vitest';

// A lazy view is compiled while the test waits for it.
configure({ asyncUtilTimeout: 5000 });

// There is no database here.
vi.mock('#client/offline/unsaved/deviceShelf.ts', async (original) => {
  const { createMemoryShelf } = await import('#client/offline/unsaved/testing/memoryShelf.ts');
  return { ...(await original<object>()), deviceShelf: createMemoryShelf() };
});

afterEach(cleanup);
