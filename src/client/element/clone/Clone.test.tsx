import { act, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { Element } from '../Element.tsx';
import { requestElements } from '../elementRequests.ts';
import { initialiseElementTypes } from '../initialiseElementTypes.ts';

vi.mock('../elementRequests.ts');
vi.mock('../../analytics/errorReporting.ts');

beforeAll(initialiseElementTypes);

const drawClones = () =>
  renderWithStores(
    ['a', 'b'].map((id) => <Element key={id} elementId={id} currentBoardId="board" gridSize={10} isPresentational />),
    loadTestElements(...['a', 'b'].map((id) => ({ id, elementType: 'CLONE' as const, content: { linkTo: 'note' } }))),
  );

const answerWith = (elements: object) => async () => ({
  elements,
  comments: {},
  errors: {},
  canvasOrder: {},
  removedIds: [],
});

it.each([
  ['arrives', answerWith({ note: buildElement({ id: 'note', content: { textContent: 'Milk' } }) }), 'Milk'],
  ['is gone', answerWith({}), 'Error loading clone'],
  ['is closed', answerWith({ note: { _id: 'note', elementType: 'SKELETON' } }), 'Error loading clone'],
  ['cannot be fetched', () => Promise.reject(new Error('No answer')), 'Error loading clone'],
])('clones wait for one request, after which their original %s', async (_case, respond, text) => {
  vi.mocked(requestElements)
    .mockReset()
    .mockReturnValue(respond as ReturnType<typeof requestElements>);

  drawClones();
  expect(screen.getAllByRole('progressbar')).toHaveLength(2);
  await act(async () => {});

  expect(screen.getAllByText(text)).toHaveLength(2);
  expect(requestElements).toHaveBeenCalledOnce();
});
