import { vi } from 'vitest';

// There is no database here.
vi.mock('#client/offline/unsaved/deviceShelf.ts', async (original) => {
  const { createMemoryShelf } = await import('#client/offline/unsaved/testing/memoryShelf.ts');
  return { ...(await original<object>()), deviceShelf: createMemoryShelf() };
});
