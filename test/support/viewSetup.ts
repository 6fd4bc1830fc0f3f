import { cleanup, configure } from '@testing-library/react';
import { afterAll, afterEach } from 'vitest';

// A lazy view is compiled while the test waits for it.
configure({ asyncUtilTimeout: 5000 });

afterEach(cleanup);

// Files may share the page, too.
afterAll(() => {
  document.body.replaceChildren();
  localStorage.clear();
  sessionStorage.clear();
  Reflect.deleteProperty(navigator, 'clipboard');
});
