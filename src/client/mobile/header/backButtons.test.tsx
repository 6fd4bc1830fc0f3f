import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { startPublishPreviewMode } from '../../workspace/preview/previewActions.ts';
import { MobileBoardHeaderBackButton } from './backButtons.tsx';
import { MobileBoardHeader } from './MobileBoardHeader.tsx';

it('leads up from a shared board while nothing is known of the board that its owner keeps it in', () => {
  renderWithStores(
    <MobileBoardHeaderBackButton />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'tour', elementType: 'BOARD', location: onCanvas("the owner's home"), acl: { ada: 15 } },
      { id: 'today', elementType: 'BOARD', location: onCanvas('tour') },
    ),
    currentBoardIdSet({ boardId: 'today' }),
  );
  expect(screen.getByRole('button', { name: 'Back' })).toBeTruthy();
});

it('leads out of a preview, and not to the boards above it, which visitors do not see', async () => {
  renderWithStores(
    <MobileBoardHeader />,
    setCurrentUser({ _id: 'ada', clientId: '00000a', rootBoardId: 'home' }),
    loadTestElements(
      { id: 'home', elementType: 'BOARD', acl: { ada: 15 } },
      { id: 'tour', elementType: 'BOARD', location: onCanvas('home') },
    ),
    currentBoardIdSet({ boardId: 'tour' }),
    startPublishPreviewMode('tour'),
  );
  expect(await screen.findByRole('button', { name: 'Exit preview' })).toBeTruthy();
  expect(screen.queryByRole('button', { name: 'Back' })).toBeNull();
});
