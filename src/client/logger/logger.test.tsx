import { afterEach, expect, it, vi } from 'vitest';
import { initialiseDebugSettingsFromLocalStorage } from '../debug/debugUtil.ts';
import { logger } from './logger.ts';

const channel = logger.createChannel('store-log.main');

afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

it.each([
  [{}, 'error'],
  [{ '': 'true' }, 'error warn info debug'],
  [{ '.global': 'true' }, 'error'],
  [{ '.logs': '200' }, 'error warn info'],
  [{ '.logs': '100', '.logs.store-log': 'true' }, 'error warn info debug'],
  [{ '': 'true', '.logs.store-log.main': 'false' }, 'error'],
  [{ '.logs.store-log.collab': 'true' }, 'error'],
])('with the stored debug settings %j a channel prints: %s', (settings, expected) => {
  const operations = ['error', 'warn', 'info', 'debug'] as const;
  const printed: string[] = [];
  for (const operation of operations) vi.spyOn(console, operation).mockImplementation((text) => printed.push(text));
  for (const [path, text] of Object.entries(settings)) localStorage.setItem(`quorvine.debug${path}`, text);
  initialiseDebugSettingsFromLocalStorage();
  printed.length = 0;

  for (const operation of operations) channel[operation](operation);

  expect(printed).toEqual(expected.split(' ').map((text) => `[store-log.main] ${text}`));
});
