import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import {
  asyncResourceFetchError,
  fetchingAsyncResource,
} from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { WorkspacePositioner } from './WorkspacePositioner.tsx';

it('keeps what is typed of a password while the board is asked for again', async () => {
  const { store } = renderWithStores(
    <WorkspacePositioner currentBoardId="plan">The board</WorkspacePositioner>,
    currentBoardIdSet({ boardId: 'plan' }),
    asyncResourceFetchError('boards', [{ id: 'plan', code: BOARD_ERROR.PASSWORD_PROTECTED }], 1),
  );
  fireEvent.change(await screen.findByLabelText('Password'), { target: { value: 'ses' } });
  act(() => void store.dispatch(fetchingAsyncResource('boards', ['plan'])));
  expect(screen.getByLabelText('Password')).toHaveProperty('value', 'ses');
});
