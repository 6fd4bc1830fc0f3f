import { fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { KeysHeld } from './heldKeys.ts';

const execCommand = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  document.execCommand = execCommand.mockClear();
});
afterEach(() => void vi.useRealTimers());

it.each([
  [20, [['insertText', false, 'a']]],
  [600, [['insertText', false, 'a']]],
  [1500, []],
])('writes what was typed for a view into its field when that has the focus after %i ms', async (delay, commands) => {
  const field = render(<input />, { container: document.body.appendChild(document.createElement('form')) });
  const { unmount } = render(<KeysHeld />);
  fireEvent.keyDown(document.body, { key: 'a' });
  unmount();

  await vi.advanceTimersByTimeAsync(delay);
  field.getByRole('textbox').focus();
  await vi.advanceTimersByTimeAsync(200);
  expect(execCommand.mock.calls).toEqual(commands);
});
