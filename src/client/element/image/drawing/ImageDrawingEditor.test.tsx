import { act, fireEvent, screen } from '@testing-library/react';
import { noop } from 'es-toolkit';
import { expect, it, vi } from 'vitest';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { ImageDrawingEditor } from './ImageDrawingEditor.tsx';

function Editor() {
  const element = useAppSelector((state) => getElements(state).get('photo'));
  return element && <ImageDrawingEditor element={element} elementId="photo" onClose={noop} />;
}

it('keeps a new stroke on its spot of a picture that somebody else turns meanwhile', () => {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 200));
  const image = { width: 400, height: 200, original: 'photo.jpeg' };
  const photo = { id: 'photo', elementType: 'IMAGE', location: onCanvas('board'), content: { image } } as const;
  const board = { id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.FULL_ACCESS } } as const;
  const { store } = renderWithStores(<Editor />, setCurrentUser({ _id: 'ada' }), loadTestElements(board, photo));

  const canvas = screen.getByRole('img', { name: 'Drawing canvas' });
  const corner = { clientX: 390, clientY: 10, pointerType: 'mouse', isPrimary: true };
  fireEvent.pointerDown(canvas, corner);
  fireEvent.pointerUp(canvas, corner);

  const imageEditorData = { x: 0, y: 0, width: 200, height: 400, rotate: -90 };
  act(() => void store.dispatch(updateElement({ id: 'photo', changes: { originalImage: image, imageEditorData } })));
  expect(getDrawing(getElements(store.getState()).get('photo'))).toMatchObject({
    width: 1000,
    height: 2000,
    paths: [{ points: [[50, 50, 0]] }],
  });
});
