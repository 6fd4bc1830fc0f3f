import { test as base } from '@playwright/test';
import { type ServiceProcess, startServiceProcess } from '../support/serviceProcess.ts';

/** Every test has a service of its own, so it may stop it. */
export const test = base.extend<{ service: ServiceProcess }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads a fixture's needs from this pattern
  service: async ({}, use) => {
    const service = await startServiceProcess();
    await use(service);
    await service.dispose();
  },
  baseURL: ({ service }, use) => use(service.origin),
});

export { expect } from '@playwright/test';
