import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { plainViews } from '#common/elements/testing/plainViews.ts';
import { getMedia, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { registerLink } from '#common/links/index.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { socketConnect } from '../../utils/socket/socketActions.ts';
import { hidePage } from '../drafts/testing/hidePage.ts';
import { Element } from '../Element.tsx';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { LINK_TITLE_EDITOR_KEY } from '../editing/elementEditorUtils.ts';
import { selectElements } from '../selection/selectionActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { LinkContainer } from './LinkContainer.tsx';

const fetchLink = vi.hoisted(() => vi.fn());
vi.mock('../../utils/services/mediaService.ts', () => ({ mediaService: { link: { fetchLink } } }));

const renderLink = (content: ElementContent) =>
  renderWithStores(
    <Element elementId="link" currentBoardId="board" gridSize={10} permissions={PERMISSION_VALUES.OWNER} />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    currentBoardIdSet({ boardId: 'board' }),
    loadTestElements({ id: 'link', elementType: 'LINK', content, meta: { creator: 'ada' } }),
  );

beforeEach(() =>
  registerLink({ ...plainViews, containerComponent: LinkContainer, mainEditorKey: LINK_TITLE_EDITOR_KEY }),
);

it('gets the preview that it missed without a connection when that returns', async () => {
  const url = 'https://plants.test/';
  fetchLink.mockRejectedValueOnce(new Error('away')).mockResolvedValueOnce({ data: { link: { url, title: 'Ferns' } } });
  const { store } = renderLink({ url });
  await act(async () => {});

  act(() => void store.dispatch(socketConnect()));
  expect(await screen.findByText('Ferns')).toBeTruthy();
});

it('takes what has been entered when the window closes', () => {
  const { store } = renderLink({});
  const field = screen.getByLabelText('Link address');
  fireEvent.click(field);
  fireEvent.change(field, { target: { value: 'example.com' } });
  fireEvent(window, new Event('beforeunload'));
  expect(getUrl(getElements(store.getState()).get('link'))).toContain('example.com');
});

it('leaves its field alone when a click adds the link to a selection', () => {
  const { store } = renderLink({});
  fireEvent.click(screen.getByLabelText('Link address'), { shiftKey: true });
  expect(isCurrentlyEditing(store.getState())).toBe(false);
});

it('keeps an address that is being entered on the device, until Escape discards it', async () => {
  renderLink({});
  const field = screen.getByLabelText('Link address');
  fireEvent.click(field);
  fireEvent.change(field, { target: { value: 'example.com' } });
  expect(await hidePage()).toMatchObject([{ elementId: 'link', changes: { url: expect.stringContaining('example') } }]);

  fireEvent.keyDown(field, { key: 'Escape' });
  expect(await hidePage()).toEqual([]);
});

it.each([
  ['https://bücher.example/%CE%AC%20b%E2%80%AE', 'bücher.example', 'https://bücher.example/ά%20b%E2%80%AE'],
  ['https://trees.example\\@oak.example/', 'trees.example', 'https://trees.example\\@oak.example/'],
  ['https://trees.example@oak.example/', 'oak.example', 'https://trees.example@oak.example/'],
  // The first letter of the host is Cyrillic.
  ['https://оak.example/', 'xn--ak-emc.example', 'https://оak.example/'],
])('shows %s with the words of its script and its true host', (url, host, shown) => {
  renderLink({ url });
  expect(screen.getByText(host)).toBeTruthy();
  expect(screen.getByText(shown)).toBeTruthy();
});

it.each([
  ['MAP', { width: 340, height: 290, html: 'frame' }],
  ['VIDEO', { width: 680, height: 340, html: 'frame' }],
])('pulled down by its corner, a %s has the frame %j', (mediaType, frame) => {
  // The test page has none, and the handle asks for it.
  document.elementFromPoint = () => null;
  const media = { width: 680, height: 340, html: 'frame' };
  const { store, container } = renderLink({ url: 'https://plants.test/', showMedia: true, mediaType, media });
  act(() => void store.dispatch(selectElements({ ids: ['link'] })));

  const grip = container.querySelector('.ElementResizeHandle') as Element;
  fireEvent.pointerDown(grip, { pointerId: 1, isPrimary: true });
  fireEvent.pointerMove(grip, { pointerId: 1, clientX: 340, clientY: 120 });
  fireEvent.pointerUp(grip, { pointerId: 1 });
  expect(getMedia(getElements(store.getState()).get('link'))).toEqual(frame);
});
