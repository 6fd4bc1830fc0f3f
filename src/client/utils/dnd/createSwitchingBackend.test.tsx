import { fireEvent, render, screen } from '@testing-library/react';
import { DndProvider, useDrag } from 'react-dnd';
import { expect, it, vi } from 'vitest';
import { createSwitchingBackend } from './createSwitchingBackend.ts';

vi.stubGlobal('DragEvent', class extends Event {});

function Note({ onPress }: { onPress: (x: number) => void }) {
  useDrag({ type: 'note' });
  return <p onPointerDown={({ clientX }) => onPress(clientX)}>Note</p>;
}

function setUp() {
  const hearPress = vi.fn();
  render(
    <DndProvider backend={createSwitchingBackend}>
      <Note onPress={hearPress} />
    </DndProvider>,
  );
  const note = screen.getByText('Note');
  const drag = () => fireEvent.dragStart(note, { dataTransfer: { types: [], setData() {} } });
  return { hearPress, note, drag };
}

it('tells of the press after a drag, which WebKit tells of only as a mouse event', () => {
  const { hearPress, note, drag } = setUp();
  fireEvent.mouseDown(note, { clientX: 1 });
  drag();
  fireEvent.mouseDown(note, { clientX: 2 });
  fireEvent.mouseDown(note, { clientX: 3 });
  expect(hearPress.mock.calls).toEqual([[2]]);
});

it.each([
  ['its end', fireEvent.dragEnd],
  ['the next press', fireEvent.mouseDown],
])('selects no text while something is dragged, until %s', (_case, end) => {
  const { note, drag } = setUp();
  const select = () => fireEvent(note, new Event('selectstart', { bubbles: true, cancelable: true }));
  drag();
  expect(select()).toBe(false);
  end(note);
  expect(select()).toBe(true);
});

it.each([
  ['a file', ['Files']],
  [
    'a picture that is dragged in Firefox, not even a text',
    ['text/html', 'text/plain', 'application/x-moz-nativeimage'],
  ],
])('promises no copy where nothing takes %s', (_case, types) => {
  const { note } = setUp();
  note.append(document.createElement('textarea'));
  const dataTransfer = { types, files: [], items: [], getData: () => '', dropEffect: 'copy' };
  fireEvent.dragEnter(note.lastElementChild ?? note, { dataTransfer });
  fireEvent.dragOver(note.lastElementChild ?? note, { dataTransfer });
  expect(dataTransfer.dropEffect).toBe('none');
});
