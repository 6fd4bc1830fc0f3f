import { expect, it, onTestFinished, vi } from 'vitest';
import { watchPower } from './power.ts';

it.each([
  ['an hour ahead', 3_600_000, ['suspend', 'resume']],
  ['a few seconds ahead', 5000, []],
  ['an hour back', -3_600_000, []],
])('when the clock jumps %s', (_name, jump, expected) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const events: string[] = [];
  const onPower = watchPower();
  for (const event of ['resume', 'suspend'] as const) onPower(event, () => events.push(event));

  vi.advanceTimersByTime(60_000);
  vi.setSystemTime(Date.now() + jump);
  vi.advanceTimersByTime(60_000);
  expect(events).toEqual(expected);
});
