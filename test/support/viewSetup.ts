import { cleanup, configure } from '@testing-library/react';
import { afterEach } from 'vitest';

// A lazy view is compiled while the test waits for it.
configure({ asyncUtilTimeout: 5000 });

afterEach(cleanup);
