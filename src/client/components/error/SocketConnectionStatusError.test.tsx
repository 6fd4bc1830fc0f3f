import { fireEvent } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { visibleConnectionStatusChanged } from '../../offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { SocketConnectionStatusError } from './SocketConnectionStatusError.tsx';

it('leaves the text that is being written its keys, and nobody else', () => {
  const [onType, onShortcut] = [vi.fn(), vi.fn()];
  window.addEventListener('keydown', onShortcut);
  onTestFinished(() => window.removeEventListener('keydown', onShortcut));
  const { getByLabelText, getByRole } = renderWithStores(
    <>
      <textarea aria-label="Note" ref={(field) => field?.focus()} onKeyDown={onType} />
      <SocketConnectionStatusError />
    </>,
    setCurrentUser({ _id: 'ada' }),
    visibleConnectionStatusChanged('disconnected'),
  );
  expect(document.activeElement).toBe(getByLabelText('Note'));
  fireEvent.keyDown(getByLabelText('Note'), { key: 'a' });
  fireEvent.keyDown(getByRole('alert'), { key: 'Backspace' });
  expect([onType.mock.calls.length, onShortcut.mock.calls.length]).toEqual([1, 0]);
});
