/*
 * Covers clearing where no worker can be started: the first call learns this from its failed post,
 * the second skips the post, and both clear the stored elements directly.
 */
import { expect, it, vi } from 'vitest';
import { clearStoredElements } from '../clearStoredElements.ts';
import { getPersistenceLayerWorkerInstance } from './persistenceLayerWorkerInstance.ts';

vi.mock('../clearStoredElements.ts');

it("leaves no former user's elements behind when there is no worker", () => {
  const worker = getPersistenceLayerWorkerInstance();
  worker.clearElements();
  expect(clearStoredElements).toHaveBeenCalledTimes(1);
  worker.clearElements();
  expect(clearStoredElements).toHaveBeenCalledTimes(2);
});
