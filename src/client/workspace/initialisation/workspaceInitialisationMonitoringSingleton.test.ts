import { afterEach, expect, it, vi } from 'vitest';
import { createPageInitialisationMonitoringSingleton } from './workspaceInitialisationMonitoringSingleton.ts';

type Step = number | keyof ReturnType<typeof createPageInitialisationMonitoringSingleton>;

const START = 'initialiseTimer';
const HIERARCHIES = 'setActivityIndicatorsInitialised';
const COUNTS = 'setBoardCountsInitialised';

afterEach(() => vi.useRealTimers());

it.each<[string, Step[], number[]]>([
  ['without board counts', [START, 2000, HIERARCHIES, 500, HIERARCHIES], [2000]],
  ['with board counts soon after', [START, 2000, HIERARCHIES, 500, COUNTS], [2500]],
  ['with board counts first', [START, 500, COUNTS, 1500, HIERARCHIES], [2000]],
  ['that waits for board counts', [START, 'registerBoardCountsWaiting', HIERARCHIES, 3000, COUNTS], [3000]],
  ['that mounts late', [12_000, START, HIERARCHIES], []],
  ['that fails', [START, 'cancelTimer', HIERARCHIES], []],
])('times a start %s', (_name, steps, expected) => {
  vi.useFakeTimers();
  const durations: number[] = [];
  const monitor = createPageInitialisationMonitoringSingleton((duration) => durations.push(duration));

  for (const step of steps) {
    if (typeof step === 'number') vi.advanceTimersByTime(step);
    else monitor[step]();
  }
  vi.runAllTimers();

  expect(durations).toEqual(expected);
});
