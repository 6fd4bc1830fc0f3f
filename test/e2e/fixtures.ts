import { type Browser, test as base } from '@playwright/test';
import { type ServiceProcess, startServiceProcess } from '../support/serviceProcess.ts';

/**
 * The runner closes only the browser context that it has opened. A window from `browser.newContext()` would go on
 * drawing, and looking for its service, during all later tests.
 */
export const closeWindows = (browser: Browser) => Promise.all(browser.contexts().map((context) => context.close()));

/** Every test has a service of its own, so it may stop it. */
export const test = base.extend<{ service: ServiceProcess }>({
  service: async ({ browser }, use) => {
    const service = await startServiceProcess();
    await use(service);
    await closeWindows(browser);
    await service.dispose();
  },
  baseURL: ({ service }, use) => use(service.origin),
});

export { expect } from '@playwright/test';
