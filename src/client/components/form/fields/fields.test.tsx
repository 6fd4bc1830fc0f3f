import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Provider } from 'react-redux';
import { afterEach, expect, it, vi } from 'vitest';
import { createAppStore } from '#client/store/createAppStore.ts';
import { CheckboxInput } from './CheckboxInput.tsx';
import { NumberInput } from './NumberInput.tsx';
import { StaticURLField } from './StaticURLField.tsx';
import { ToggleContents } from './ToggleContents.tsx';

afterEach(() => vi.restoreAllMocks());

it('says "Copied" only when the copy worked, and else leaves the text selected', async () => {
  const user = userEvent.setup();
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('Denied'));
  render(<StaticURLField url="https://a.example" />);

  await user.click(screen.getByRole('button'));
  expect(screen.queryByText('Copied')).toBeNull();
  expect(screen.getByRole<HTMLInputElement>('textbox').selectionEnd).toBe(17);

  await user.click(screen.getByRole('button'));
  await screen.findByText('Copied');
  expect(await navigator.clipboard.readText()).toBe('https://a.example');
  await waitFor(() => expect(screen.queryByText('Copied')).toBeNull(), { timeout: 5000 });
});

it.each([
  [20, 'Increase', []],
  ['abc', 'Increase', [0]],
  ['abc', 'Decrease', []],
  ['', 'Decrease', [-1]],
  ['4', 'Increase', [5]],
])('steps a number field at %j by "%s" to %j', async (value, name, expected) => {
  const onChange = vi.fn();
  render(
    <Provider store={createAppStore([])}>
      <NumberInput value={value} maxValue={20} onChange={onChange} showButtons />
    </Provider>,
  );
  await userEvent.click(screen.getByRole('button', { name }));
  expect(onChange.mock.calls.flat()).toEqual(expected);
});

it('ticks a check box with the keyboard', async () => {
  const onChange = vi.fn();
  render(<CheckboxInput name="terms" onChange={onChange} />);
  await userEvent.tab();
  await userEvent.keyboard(' ');
  expect(onChange.mock.calls).toEqual([[true]]);
});

it('folds away the contents that it had before it closed', async () => {
  const { container, rerender } = render(<ToggleContents active>Link</ToggleContents>);
  rerender(<ToggleContents active={false}>{null}</ToggleContents>);
  expect(container.textContent).toBe('Link');
  await waitFor(() => expect(container.textContent).toBe(''));
});
