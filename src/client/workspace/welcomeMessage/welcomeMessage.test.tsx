import { act, fireEvent, screen, waitForElementToBeRemoved } from '@testing-library/react';
import { expect, it } from 'vitest';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { setPublishPreviewPasswordValidated, startPublishPreviewMode } from '../preview/previewActions.ts';
import { WorkspaceWelcomeMessageModal } from './WorkspaceWelcomeMessageModal.tsx';

it('greets the owner in the preview after the password that a visitor must give, until "Continue"', async () => {
  const content = {
    published: true,
    publishedPasswordProtected: true,
    showWelcomeMessage: true,
    welcomeMessage: 'Mind the paint',
  };
  const acl = { ada: PERMISSION_VALUES.OWNER, [`p_${'a'.repeat(14)}`]: PERMISSION_VALUES.READ_ONLY };
  const { store } = renderWithStores(
    <WorkspaceWelcomeMessageModal currentBoardId="board" />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements({ id: 'board', elementType: 'BOARD', location: undefined, acl, content }),
    currentBoardIdSet({ boardId: 'board' }),
    startPublishPreviewMode('board'),
  );
  // The view of the message is loaded when it is first shown.
  await import('./WelcomeMessage.tsx');
  expect(screen.queryByText('Mind the paint')).toBeNull();

  act(() => void store.dispatch(setPublishPreviewPasswordValidated()));
  fireEvent.keyDown(await screen.findByText('Mind the paint'), { key: 'Escape' });
  expect(screen.getByRole('dialog')).toBeTruthy();
  fireEvent.click(screen.getByText('Continue'));
  await waitForElementToBeRemoved(() => screen.queryByText('Mind the paint'));
});
