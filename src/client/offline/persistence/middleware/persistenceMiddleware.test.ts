import { expect, it, vi } from 'vitest';
import { createAppStore } from '#client/store/createAppStore.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { stateAfter } from '#client/testing/stateAfter.ts';
import type { MessageToWorker } from '../utils/persistenceLayerCommunicationTypes.ts';
import { persistenceMiddleware } from './persistenceMiddleware.ts';

const worker = vi.hoisted(() => ({
  posted: [] as MessageToWorker[],
  onMessage() {},
  clearElements: vi.fn(),
  postMessages: (messages: Iterable<MessageToWorker>) => void worker.posted.push(...messages),
  flush: async () => true,
}));
vi.mock('../worker/persistenceLayerWorkerInstance.ts', () => ({ getPersistenceLayerWorkerInstance: () => worker }));
vi.mock('../utils/persistenceLayerSupport.ts', () => ({ isPersistenceLayerEnabled: () => true }));

it("adds the shell's elements to the stored ones when the desktop window is reloaded", () => {
  createAppStore([persistenceMiddleware], stateAfter(loadTestElements({ id: 'note' })));
  expect(worker.clearElements).not.toHaveBeenCalled();
  expect(worker.posted).toContainEqual(
    expect.objectContaining({ payload: expect.objectContaining({ elementIds: ['note'] }) }),
  );
});
