import { type Browser, type BrowserContext, test as base, expect } from '@playwright/test';
import { type ServiceProcess, startServiceProcess } from '../support/serviceProcess.ts';

/**
 * The runner closes only the browser context that it has opened. A window from `browser.newContext()` would go on
 * drawing, and looking for its service, during all later tests.
 */
export const closeWindows = (browser: Browser) => Promise.all(browser.contexts().map((context) => context.close()));

/** Whatever the page's own policy keeps it from loading is missing for its users. */
export async function watchPolicy({ context }: { context: BrowserContext }, use: (context: BrowserContext) => unknown) {
  const refusals: string[] = [];
  context.on('console', (message) => {
    if (message.text().includes('Content Security Policy')) refusals.push(message.text());
  });
  await use(context);
  expect(refusals).toEqual([]);
}

/** Every test has a service of its own, so it may stop it. */
export const test = base.extend<{ service: ServiceProcess }>({
  service: async ({ browser }, use) => {
    const service = await startServiceProcess();
    await use(service);
    await closeWindows(browser);
    await service.dispose();
  },
  baseURL: ({ service }, use) => use(service.origin),
  context: watchPolicy,
});

export { expect };
