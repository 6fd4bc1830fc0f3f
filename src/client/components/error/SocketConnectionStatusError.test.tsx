import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { deviceShelf } from '../../offline/unsaved/deviceShelf.ts';
import { unsavedRecords } from '../../offline/unsaved/unsavedRecords.ts';
import { visibleConnectionStatusChanged } from '../../offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import {
  asyncResourceFetchError,
  fetchedAsyncResource,
} from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { fetchedCurrentBoardErrorSelector } from './boardFailureActions.ts';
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

it('promises to keep changes only while the device can store them', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(deviceShelf, 'write').mockRejectedValueOnce(new Error('The disk is full'));
  const { store, getByRole } = renderWithStores(<SocketConnectionStatusError />, setCurrentUser({ _id: 'ada' }));
  act(() => void store.dispatch(visibleConnectionStatusChanged('disconnected')));
  unsavedRecords.put('edit ada 1', 'Milk');
  for (const promise of [/lost if this page closes/, /kept on this device/]) {
    await act(unsavedRecords.save);
    expect(getByRole('alert').textContent).toMatch(promise);
  }
});

it.each([
  ['that a board on screen may be out of date', [fetchedAsyncResource('boards', ['plan'])], 1],
  ['nothing more where the board itself is missing', [], 0],
])('tells a guest without a connection %s', (_name, fetched, count) => {
  const { store, queryAllByText } = renderWithStores(
    <SocketConnectionStatusError />,
    currentBoardIdSet({ boardId: 'plan' }),
    ...fetched,
    asyncResourceFetchError('boards', [{ id: 'plan', code: BOARD_ERROR.CONNECTION_LOST }], 1),
  );
  expect(queryAllByText(/may have changed/)).toHaveLength(count);
  expect(fetchedCurrentBoardErrorSelector(store.getState())).toBeUndefined();
});
