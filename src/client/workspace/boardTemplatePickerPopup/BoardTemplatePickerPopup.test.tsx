import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { loadElements } from '../../element/actions/elementLoadActions.ts';
import { boardSummariesLoadElements } from '../../element/board/summary/boardSummariesActions.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { stateAfter } from '../../testing/stateAfter.ts';
import { socketConnect, socketDisconnect } from '../../utils/socket/socketActions.ts';
import { BoardTemplatePickerPopup } from './BoardTemplatePickerPopup.tsx';
import { getTemplateCatalogue } from './boardTemplatePickerSelector.ts';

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

it('offers the templates of its user by the alphabet, but none that lies in the trash', () => {
  const template = (id: string, location: ElementLocation) =>
    buildElement({ id, elementType: 'BOARD', location, content: { title: id, isTemplate: true } });
  const boards = [
    template('Weekly', onCanvas('home')),
    template('Übersicht', onCanvas('home')),
    template('Yearly', { parentId: 'home-trash', section: 'TRASH' }),
    template('Daily', onCanvas('Yearly')),
  ];
  const state = stateAfter(loadElements(boards), boardSummariesLoadElements(boards));
  expect(getTemplateCatalogue(state).templates.map(({ title }) => title)).toEqual(['Übersicht', 'Weekly']);
});
