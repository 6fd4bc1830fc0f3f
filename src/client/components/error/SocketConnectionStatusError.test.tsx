import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { visibleConnectionStatusChanged } from '../../offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { SocketConnectionStatusError } from './SocketConnectionStatusError.tsx';

it('tells of an outage without taking the focus from what is being written', () => {
  const { store, getByLabelText, queryByRole } = renderWithStores(
    <>
      <textarea aria-label="Note" ref={(field) => field?.focus()} />
      <SocketConnectionStatusError />
    </>,
    setCurrentUser({ _id: 'ada' }),
  );
  for (const status of ['disconnected', 'connected'] as const) {
    act(() => void store.dispatch(visibleConnectionStatusChanged(status)));
    expect(!!queryByRole('alert')).toBe(status === 'disconnected');
    expect(document.activeElement).toBe(getByLabelText('Note'));
  }
});
