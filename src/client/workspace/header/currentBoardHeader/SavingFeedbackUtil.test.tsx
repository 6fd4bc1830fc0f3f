import { act } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { visibleConnectionStatusChanged } from '#client/offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { FAKE_SAVE } from '#client/reducers/lastSavedReducer.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { waitForEditsSaved } from '#client/utils/socket/saveCheck.ts';
import { socketSilenceChanged } from '#client/utils/socket/socketActions.ts';
import { SavingFeedbackUtil } from './SavingFeedbackUtil.tsx';

vi.mock('#client/utils/socket/saveCheck.ts', () => ({ waitForEditsSaved: vi.fn() }));

const change = () => ({ type: FAKE_SAVE, timestamp: Date.now() });
const earlierChange = { type: FAKE_SAVE, timestamp: 1 };
const connected = visibleConnectionStatusChanged('connected');
const loss = () => visibleConnectionStatusChanged('disconnected');
const interruption = () => visibleConnectionStatusChanged('interrupted');

/** How long the service takes to answer the edits. */
let answerDelay: number;

beforeEach(() => {
  vi.useFakeTimers();
  answerDelay = 0;
  vi.mocked(waitForEditsSaved).mockReturnValue(
    () => new Promise((resolve) => setTimeout(() => resolve(true), answerDelay)),
  );
});
afterEach(() => vi.useRealTimers());

const slowly = () => {
  answerDelay = 5000;
  return change();
};

it.each([
  ['before any change on this board', [], undefined],
  ['during a burst of changes', [change, 1500, change, 1900], 'Saving...'],
  ['after the last change', [change, 2000, 100, 3800], 'Saved'],
  ['a while later', [change, 2000, 100, 4000], undefined],
  ['after a further change', [change, 2000, 3000, change, 1900], 'Saving...'],
  ['while the service has not answered', [slowly, 2000, 4900], 'Saving...'],
  ['after a change while the answer was awaited', [slowly, 2000, 4000, change, 1900], 'Saving...'],
  ['once a slow service has answered', [slowly, 2000, 5000], 'Saved'],
  ['for as long as the connection is interrupted', [interruption, change, 6000], 'Trying to reconnect...'],
  ['while an edit waits on a silent line', [slowly, () => socketSilenceChanged(true), 2000], 'Trying to reconnect...'],
  ['once the connection is away', [slowly, 2000, interruption, loss, 1000], undefined],
])('tells the state of saving %s', async (_name, steps, expected) => {
  const { store, container } = renderWithStores(<SavingFeedbackUtil />, connected, earlierChange);

  for (const step of steps) {
    await act(async () => {
      if (typeof step === 'number') await vi.advanceTimersByTimeAsync(step);
      else store.dispatch(step());
    });
  }

  expect(container.querySelector('.SavingFeedbackUtil:not(.hidden)')?.textContent).toBe(expected);
});
