import { act } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { visibleConnectionStatusChanged } from '../../../offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { FAKE_SAVE } from '../../../reducers/lastSavedReducer.ts';
import { renderWithStores } from '../../../testing/renderWithStores.tsx';
import { SavingFeedbackUtil } from './SavingFeedbackUtil.tsx';

const change = () => ({ type: FAKE_SAVE, timestamp: Date.now() });
const earlierChange = { type: FAKE_SAVE, timestamp: 1 };
const connected = visibleConnectionStatusChanged('connected');
const interruption = () => visibleConnectionStatusChanged('interrupted');

afterEach(() => vi.useRealTimers());

it.each([
  ['before any change on this board', [], undefined],
  ['during a burst of changes', [change, 1500, change, 1900], 'Saving...'],
  ['after the last change', [change, 2000, 3900], 'Saved'],
  ['a while later', [change, 2000, 4000], undefined],
  ['after a further change', [change, 2000, 3000, change, 1900], 'Saving...'],
  ['for as long as the connection is lost', [interruption, change, 6000], 'Trying to reconnect...'],
])('tells the state of saving %s', (_name, steps, expected) => {
  vi.useFakeTimers();
  const { store, container } = renderWithStores(<SavingFeedbackUtil />, connected, earlierChange);

  for (const step of steps) {
    act(() => void (typeof step === 'number' ? vi.advanceTimersByTime(step) : store.dispatch(step())));
  }

  expect(container.querySelector('.SavingFeedbackUtil:not(.hidden)')?.textContent).toBe(expected);
});
