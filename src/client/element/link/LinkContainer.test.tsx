import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { registerLink } from '#common/links/index.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { socketConnect } from '../../utils/socket/socketActions.ts';
import { Element } from '../Element.tsx';
import { LinkContainer } from './LinkContainer.tsx';

const fetchLink = vi.hoisted(() => vi.fn());
vi.mock('../../utils/services/mediaService.ts', () => ({ mediaService: { link: { fetchLink } } }));

it('gets the preview that it missed without a connection when that returns', async () => {
  registerLink({ containerComponent: LinkContainer });
  const url = 'https://plants.test/';
  fetchLink.mockRejectedValueOnce(new Error('away')).mockResolvedValueOnce({ data: { link: { url, title: 'Ferns' } } });
  const { store } = renderWithStores(
    <Element elementId="link" currentBoardId="board" gridSize={10} permissions={PERMISSION_VALUES.OWNER} />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements({ id: 'link', elementType: 'LINK', content: { url }, meta: { creator: 'ada' } }),
  );
  await act(async () => {});

  act(() => void store.dispatch(socketConnect()));
  expect(await screen.findByText('Ferns')).toBeTruthy();
});
