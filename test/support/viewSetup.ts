import { cleanup, configure } from '@testing-library/react';
import { afterAll, afterEach } from 'vitest';
import { deviceShelf } from '#client/offline/unsaved/deviceShelf.ts';
import { createMemoryShelf } from '#client/offline/unsaved/testing/memoryShelf.ts';

// A lazy view is compiled while the test waits for it.
configure({ asyncUtilTimeout: 5000 });

// There is no database here.
Object.assign(deviceShelf, createMemoryShelf());

afterEach(cleanup);

// Files may share the page, too.
afterAll(() => {
  document.body.replaceChildren();
  localStorage.clear();
  sessionStorage.clear();
  Reflect.deleteProperty(navigator, 'clipboard');
});
