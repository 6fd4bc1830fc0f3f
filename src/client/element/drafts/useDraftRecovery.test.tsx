/*
 * Checks that a failed attempt to bring back drafts is made good by the next connection. A comment
 * draft is left behind, the first refetch of the board is made to reject, and the store then goes
 * offline and online again. The text must end up in the local comment input of its thread.
 */
import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { convertSimpleStringToTiptapContent as say } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { fetchedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { refetchCurrentBoard } from '../../utils/socket/boardCatchUp.ts';
import { socketConnect, socketDisconnect } from '../../utils/socket/socketActions.ts';
import { getLocalCommentInputText } from '../comment/store/commentsInputSelector.ts';
import { keepDraft } from './keepDraft.ts';
import { useDraftRecovery } from './useDraftRecovery.ts';
// The hook loads it late, which takes longer than a test waits.
import './recoverDrafts.ts';

// Dispatching what the mock returns gives a promise that resolves at once, unless a test swaps in
// one that rejects.
vi.mock(import('../../utils/socket/boardCatchUp.ts'), async (original) => ({
  ...(await original()),
  refetchCurrentBoard: vi.fn(() => async () => {}),
}));
vi.mock(import('../../utils/socket/saveCheck.ts'), async (original) => ({
  ...(await original()),
  // Answers that all edits are saved, so the recovery has nothing to wait for.
  waitForEditsSaved: () => async () => true,
}));

function Board() {
  useDraftRecovery('board');
  return null;
}

it('brings drafts back with the next connection when the board could not be read', async () => {
  // Put and released but never ended, as when an editor leaves the page with its text unsaved.
  const draft = keepDraft();
  draft.put({ userId: 'ada', boardId: 'board' }, { kind: 'comment', inputId: 'thread', text: say('Half') });
  draft.release();
  // Only the first refetch rejects. The one after the reconnection falls back to the mock above.
  vi.mocked(refetchCurrentBoard).mockReturnValueOnce(() => Promise.reject(new Error('Network Error')));

  const { store } = renderWithStores(
    <Board />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } },
      { id: 'thread', elementType: 'COMMENT_THREAD', location: onCanvas('board') },
    ),
    currentBoardIdSet({ boardId: 'board' }),
    fetchedAsyncResource('boards', ['board'], { fetchedTime: Date.now() }),
    socketConnect(),
  );
  // The first try must have come as far as the refetch, so that the second is owed to the
  // reconnection.
  await vi.waitFor(() => expect(refetchCurrentBoard).toHaveBeenCalledOnce());
  // Each change has an `act` of its own: in a shared one the two could cancel out before the hook
  // renders, and its effect would not run again.
  for (const change of [socketDisconnect(), socketConnect()]) act(() => void store.dispatch(change));

  await vi.waitFor(() => expect(getLocalCommentInputText(store.getState(), { _id: 'thread' })).toEqual(say('Half')));
});
