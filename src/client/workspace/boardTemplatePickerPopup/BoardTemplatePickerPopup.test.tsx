import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { socketConnect, socketDisconnect } from '../../utils/socket/socketActions.ts';
import { BoardTemplatePickerPopup } from './BoardTemplatePickerPopup.tsx';

const http = vi.hoisted(() => vi.fn());
vi.mock('../../utils/services/http/http.ts', () => ({ http }));

it('asks again for the templates and the chosen one when the connection returns', async () => {
  fakeResizeObserver.install();
  const template = { id: 'week', title: 'Weekly plan', templateBoardId: 'weekBoard' };
  http.mockRejectedValue(new Error('away'));
  const { store } = renderWithStores(<BoardTemplatePickerPopup boardId="new" close={() => {}} />);
  await screen.findByText('Empty board');

  http.mockResolvedValueOnce({ templates: [template], defaultTemplateListing: [template] });
  act(() => void store.dispatch(socketConnect()));
  fireEvent.click(await screen.findByText('Weekly plan'));

  await act(async () => void store.dispatch(socketDisconnect()));
  http.mockClear();
  await act(async () => void store.dispatch(socketConnect()));
  expect(JSON.stringify(http.mock.calls)).toContain('weekBoard');
});
