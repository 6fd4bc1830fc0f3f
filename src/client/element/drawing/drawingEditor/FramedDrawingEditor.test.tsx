import { act, fireEvent, screen } from '@testing-library/react';
import { noop } from 'es-toolkit';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { getDrawingFrame } from '../drawingSize.ts';
import { FramedDrawingEditor } from './FramedDrawingEditor.tsx';

const [path, pond] = ['path', 'pond'].map((id) => strokeThrough(id, [10, 10], [90, 10]));
const FRAME = { width: 400, height: 200 };

function Sketch({ isOpen }: { isOpen: boolean }) {
  const element = useAppSelector((state) => getElements(state).get('plan'));
  const frame = getDrawingFrame(element);
  return isOpen && <FramedDrawingEditor {...{ element, frame }} elementId="plan" widthPx={400} onClose={noop} />;
}

function openSketch() {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 200));
  onTestFinished(() => void vi.restoreAllMocks());
  const board = { id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.FULL_ACCESS } } as const;
  const content = { drawing: createDrawing([path], FRAME) };
  const plan = { id: 'plan', elementType: 'SKETCH', location: onCanvas('board'), content } as const;
  return renderWithStores(<Sketch isOpen />, setCurrentUser({ _id: 'ada' }), loadTestElements(board, plan));
}

const getCanvas = () => screen.getByRole('img', { name: 'Drawing canvas' });

function dot(pointerType: string) {
  const spot = { clientX: 50, clientY: 50, pointerType, isPrimary: true };
  fireEvent.pointerDown(getCanvas(), spot);
  fireEvent.pointerUp(getCanvas(), spot);
}

it('redoes a discarded stroke beside what somebody else has drawn since', () => {
  const { store, rerender } = openSketch();
  dot('mouse');
  fireEvent.click(screen.getByText('Discard'));
  rerender(<Sketch isOpen={false} />);

  const drawing = createDrawing([path, pond], FRAME);
  act(() => void store.dispatch(updateElement({ id: 'plan', changes: { drawing } })));
  rerender(<Sketch isOpen />);
  expect(getCanvas().querySelectorAll('path')).toHaveLength(2);
  fireEvent.click(screen.getByLabelText('Redo stroke'));
  expect(getCanvas().querySelectorAll('path')).toHaveLength(3);
});

it('is not closed by the hand that lands beside the paper between two strokes', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  openSketch();
  const onClick = vi.fn();
  document.body.addEventListener('click', onClick);
  onTestFinished(() => document.body.removeEventListener('click', onClick));
  function tapBeside() {
    fireEvent.pointerDown(document.body, { pointerType: 'touch' });
    fireEvent.click(document.body);
  }

  dot('pen');
  tapBeside();
  expect(onClick).not.toHaveBeenCalled();
  vi.advanceTimersByTime(2000);
  tapBeside();
  expect(onClick).toHaveBeenCalledOnce();
});
