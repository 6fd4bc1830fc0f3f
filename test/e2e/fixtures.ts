import { type Browser, type BrowserContext, test as base, expect } from '@playwright/test';
import { type ServiceProcess, startServiceProcess } from '../support/serviceProcess.ts';

/**
 * The runner closes only the browser context that it has opened. A window from `browser.newContext()` would go on
 * drawing, and looking for its service, during all later tests.
 */
export const closeWindows = (browser: Browser) => Promise.all(browser.contexts().map((context) => context.close()));

/** What the page's own policy keeps it from loading is missing for its user; what cannot be sent, for everybody else. */
const REFUSAL = /Content Security Policy|Action cannot be sent/;

export async function watchRefusals(
  { context }: { context: BrowserContext },
  use: (context: BrowserContext) => unknown,
) {
  const refusals: string[] = [];
  context.on('console', (message) => {
    if (REFUSAL.test(message.text())) refusals.push(message.text());
  });
  await use(context);
  expect(refusals).toEqual([]);
}

const JOURNEYS_OF_A_SERVICE = 50;

export type SharedService<Service> = { get(): Promise<Service> };

/**
 * Starting a service takes as long as a short journey. Accounts keep the journeys of a worker apart, but a service's
 * limits do not, so it is replaced now and then.
 */
export const shareService =
  <Service>(start: () => Promise<Service>, end: (service: Service) => Promise<void>) =>
  // The runner reads in the pattern what a fixture needs.
  // biome-ignore lint/correctness/noEmptyPattern: this one needs nothing
  async ({}, use: (shared: SharedService<Service>) => Promise<void>) => {
    let service: Service | undefined;
    let journeys = 0;
    await use({
      async get() {
        if (service && ++journeys % JOURNEYS_OF_A_SERVICE === 0) {
          await end(service);
          service = undefined;
        }
        service ??= await start();
        return service;
      },
    });
    if (service) await end(service);
  };

/** A journey that stops its service, configures it, or sees what all its users do, has one of its own. */
export const baseTest = base.extend<{ hasOwnService: boolean }>({
  hasOwnService: [false, { option: true }],
  context: watchRefusals,
});

export const test = baseTest.extend<{ service: ServiceProcess }, { sharedProcess: SharedService<ServiceProcess> }>({
  sharedProcess: [shareService(startServiceProcess, (service) => service.dispose()), { scope: 'worker' }],
  service: async ({ browser, hasOwnService, sharedProcess }, use) => {
    const service = await (hasOwnService ? startServiceProcess() : sharedProcess.get());
    await use(service);
    await closeWindows(browser);
    if (hasOwnService) await service.dispose();
  },
  baseURL: ({ service }, use) => use(service.origin),
});

export { expect };
