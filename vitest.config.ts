/*
 * Sorts the tests into projects by whether they can share a process. While the config loads, the
 * test files of client, common and server are read: those that call one of the listed `vi`
 * functions stay in the isolated projects, the others go to those with `isolate: false`. The
 * isolated projects take in everything of their kind except the shared lists, so no file under
 * `src` runs twice.
 */
import { globSync, readFileSync } from 'node:fs';
import { defineConfig } from 'vitest/config';

/** Such a file changes what others would share with it. */
const NEEDS_A_PROCESS = /\bvi\.(mock|doMock|resetModules|stubGlobal|stubEnv)\(/;

const listFiles = (folders: string, kind: string) => {
  // Windows answers backslashes, which would not match as the glob patterns that these paths serve
  // as below.
  const files = globSync(`src/${folders}/**/*.${kind}`).map((file) => file.replaceAll('\\', '/'));
  // The plain text is searched, so a call that stands in a comment counts too.
  return files.filter((file) => !NEEDS_A_PROCESS.test(readFileSync(file, 'utf8')));
};
/**
 * The list is fixed once the config has loaded. A test file added later falls to the isolated
 * project until the next load.
 */
const sharedLogic = listFiles('{client,common}', 'test.ts');
const sharedViews = listFiles('{client,common}', 'test.tsx');
const sharedService = listFiles('server', 'test.ts');

const PATIENCE = 'test/support/patience.ts';
const RESTORE_ALL = 'test/support/restoreAll.ts';
const CLEAN_START = 'test/support/cleanStart.ts';
/**
 * Imports the patience file itself, so the view projects do not list that one.
 */
const VIEW_SETUP = 'test/support/viewSetup.ts';
const MEMORY_SHELF = 'test/support/memoryShelf.ts';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'logic',
          include: ['src/**/*.test.ts'],
          exclude: [...sharedLogic, ...sharedService],
          setupFiles: [PATIENCE],
          testTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'service',
          include: sharedService,
          isolate: false,
          setupFiles: [RESTORE_ALL],
          testTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'shared logic',
          include: sharedLogic,
          isolate: false,
          setupFiles: [RESTORE_ALL, CLEAN_START],
          testTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'views',
          include: ['src/**/*.test.tsx'],
          exclude: sharedViews,
          environment: 'jsdom',
          setupFiles: [VIEW_SETUP, MEMORY_SHELF],
          testTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'shared views',
          include: sharedViews,
          isolate: false,
          environment: 'jsdom',
          setupFiles: [VIEW_SETUP, RESTORE_ALL, CLEAN_START],
          testTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'integration',
          include: ['test/integration/**/*.test.ts'],
          setupFiles: [PATIENCE],
          testTimeout: 90_000,
          // Several processes that load their windows at once take long over it.
          hookTimeout: 600_000,
        },
      },
    ],
  },
});
