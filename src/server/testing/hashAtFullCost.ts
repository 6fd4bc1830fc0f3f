import { afterAll, beforeAll } from 'vitest';
import { PASSWORD_COST } from '../app/components/auth/passwords.ts';

/** For tests of who waits for whom: that shows only while a password takes as long as it does for everybody. */
export function hashAtFullCost() {
  const costInTests = { ...PASSWORD_COST };
  beforeAll(() => void Object.assign(PASSWORD_COST, { N: 2 ** 14, p: 5 }));
  afterAll(() => void Object.assign(PASSWORD_COST, costInTests));
}
