import { availableParallelism, totalmem } from 'node:os';
import { defineConfig } from '@playwright/test';
import { locateBrowser, locateHeadlessShell } from './src/chromium/locate.ts';

/**
 * Without the first two, each window loads two pages of the browser's own, for the suggestions under the address field:
 * as much work as the page under test. The switch replaces Playwright's own list, which therefore follows.
 */
const DISABLED_FEATURES = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'TcpPortRandomizationWin',
  'ThirdPartyStoragePartitioning',
  'msEdgeUpdateLaunchServicesPreferredVersion',
  'msForceBrowserSignIn',
];

/** With its browser and its service. */
const MEMORY_OF_A_WORKER = 1.5 * 1024 ** 3;

export default defineConfig({
  testDir: 'test/e2e',
  fullyParallel: true,
  forbidOnly: true,
  workers: Math.max(1, Math.floor(Math.min(availableParallelism(), totalmem() / MEMORY_OF_A_WORKER))),
  timeout: 120_000,
  expect: { timeout: 15_000 },
  reporter: 'list',
  use: {
    viewport: { width: 1440, height: 900 },
    // The worker downloads the whole build in every new browser, so only the journeys that need it allow it.
    serviceWorkers: 'block',
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: locateHeadlessShell(process.env) ?? locateBrowser(process.env),
      args: [`--disable-features=${DISABLED_FEATURES.join()}`],
    },
  },
});
