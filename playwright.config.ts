import { defineConfig } from '@playwright/test';
import { locateBrowser } from './src/chromium/locate.ts';

export default defineConfig({
  testDir: 'test/e2e',
  fullyParallel: true,
  forbidOnly: true,
  workers: 4,
  timeout: 120_000,
  expect: { timeout: 15_000 },
  reporter: 'list',
  use: {
    viewport: { width: 1440, height: 900 },
    // The worker downloads the whole build in every new browser, so only the journeys that need it allow it.
    serviceWorkers: 'block',
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: locateBrowser(process.env) },
  },
});
