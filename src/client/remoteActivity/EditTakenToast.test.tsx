import { act, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { ToastProvider } from '../structural/toast/ToastProvider.tsx';
import { ToastRenderer } from '../structural/toast/ToastRenderer.tsx';
import { loadTestElements } from '../testing/elementActions.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { EditTakenToast } from './EditTakenToast.tsx';

const inTrash: ElementLocation = { parentId: 'board-trash', section: 'TRASH' };

it.each([
  ['taken over what you were working on', { location: onCanvas('board') }],
  ['moved what you were working on to the trash', { location: inTrash }],
  [
    'hidden what you were working on in a collapsed column',
    { location: onCanvas('board'), content: { collapsed: true } },
  ],
])('says that somebody has %s, also when that is undone', (message, fields) => {
  const column = { id: 'column', elementType: 'COLUMN', ...fields } as const;
  const { store } = renderWithStores(
    <ToastProvider>
      <EditTakenToast elementId="note" />
      <ToastRenderer />
    </ToastProvider>,
    loadTestElements(column, { id: 'note', location: onCanvas('column') }),
  );
  expect(screen.getByRole('alert').textContent).toBe(`Someone has ${message}`);
  act(
    () => void store.dispatch(loadTestElements({ id: 'column', elementType: 'COLUMN', location: onCanvas('board') })),
  );
  expect(screen.getByRole('alert').textContent).toBe(`Someone has ${message}`);
});
