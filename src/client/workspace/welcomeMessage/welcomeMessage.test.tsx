import { act, fireEvent, screen, waitForElementToBeRemoved } from '@testing-library/react';
import { UnsecuredJWT } from 'jose';
import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { setPermissionToken } from '../../utils/permissions/permissionsActions.ts';
import { fetchedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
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

it.each([
  ['a reader', 'bob', true],
  ['an editor', 'cy', true],
  ['the owner', 'ada', false],
  ['somebody who has worked there, and may only read by now', 'dee', false],
  ['a guest who is about to sign up', undefined, false],
])('greets on the first visit: %s', async (_name, userId, isGreeted) => {
  const link = { aclId: `p_${'a'.repeat(14)}`, permissionId: 'link', boardId: 'board' };
  const acl = { ada: PERMISSION_VALUES.OWNER, bob: 1, cy: PERMISSION_VALUES.FULL_ACCESS, dee: 1, [link.aclId]: 15 };
  const content = { showWelcomeMessage: true, welcomeMessage: 'Mind the paint' };
  await import('./WelcomeMessage.tsx');
  renderWithStores(
    <WorkspaceWelcomeMessageModal currentBoardId="board" />,
    userId ? setCurrentUser({ _id: userId }) : setPermissionToken({ token: new UnsecuredJWT(link).encode() }),
    loadTestElements(
      { id: 'board', elementType: 'BOARD', location: undefined, acl, content },
      { id: 'note', location: onCanvas('board'), meta: { creator: 'dee', modifiedBy: 'ada' } },
    ),
    fetchedAsyncResource('boards', ['board'], { fetchedTime: 1, expiry: 2 }),
    currentBoardIdSet({ boardId: 'board' }),
  );
  await act(async () => {});
  expect(!!screen.queryByText('Mind the paint')).toBe(isGreeted);
});
