import { fireEvent, screen } from '@testing-library/react';
import { useEffect } from 'react';
import { expect, it, vi } from 'vitest';
import { registerDocument } from '#common/documents/index.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { ElementModal } from './ElementModal.tsx';
import { getCurrentModalElementId } from './elementModalCommonSelector.ts';
import type { ElementModalViewProps } from './elementModalDisplayComponentUtils.ts';

vi.mock('../../utils/services/http/http.ts', () => ({ http: () => new Promise(() => {}) }));

it("shows a clone in the view of its original's type, which may act before the modal closes", () => {
  const steps: string[] = [];
  function DocumentView({ elementId, closeCallbackRef }: ElementModalViewProps) {
    useEffect(() => {
      if (closeCallbackRef) closeCallbackRef.current = () => steps.push('save');
    });
    return <p>{elementId}</p>;
  }
  registerDocument({ modalComponent: DocumentView });

  const { store, unmount } = renderWithStores(
    <ElementModal params={{ elementId: 'clone' }} close={() => steps.push('close')} />,
    loadTestElements(
      { id: 'text', elementType: 'DOCUMENT' },
      { id: 'clone', elementType: 'CLONE', content: { linkTo: 'text' } },
    ),
  );
  expect(document.querySelector('.align-top .ElementModal.document')?.textContent).toBe('clone');
  expect(getCurrentModalElementId(store.getState())).toBe('clone');

  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape', keyCode: 27 });
  expect(steps).toEqual(['save', 'close']);
  unmount();
  expect(getCurrentModalElementId(store.getState())).toBeNull();
});

it('draws nothing while the element is on its way', () => {
  renderWithStores(<ElementModal params={{ elementId: 'unknown' }} />);
  expect(document.querySelector('.Modal')).toBeNull();
});
