import { fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { EditableTitle, type EditableTitleProps } from './EditableTitle.tsx';

function renderTitle(initialProps: Partial<EditableTitleProps>) {
  const store = createAppStore([createThunkMiddleware()]);
  const dispatch = vi.spyOn(store, 'dispatch');
  const handlers = { onStartEditing: vi.fn(), onStopEditing: vi.fn() };
  const draw = (props: Partial<EditableTitleProps>) => (
    <Provider store={store}>
      <EditableTitle
        element={undefined}
        elementId="a"
        initialValue="Old one"
        maxLength={10}
        isEditable
        {...handlers}
        {...props}
      />
    </Provider>
  );
  const { rerender } = render(draw(initialProps));
  return { ...handlers, dispatch, update: (props: Partial<EditableTitleProps>) => rerender(draw(props)) };
}

it.each([
  [' New\n one', ['New one']],
  ['123456789 123', ['123456789']],
  ['  ', []],
  ['Old  one ', []],
])('saves %j as %j when the edit is ended from outside', (textContent, titles) => {
  const { dispatch, update } = renderTitle({ isEditing: true });
  fireEvent.input(screen.getByRole('textbox'), { target: { textContent } });
  update({ isEditing: false });
  expect(dispatch.mock.calls).toMatchObject(titles.map((title) => [{ updates: [{ id: 'a', changes: { title } }] }]));
});

it('saves a title as it was typed, whatever somebody else has called it meanwhile', () => {
  const { dispatch, update } = renderTitle({ isEditing: true });
  fireEvent.input(screen.getByRole('textbox'), { target: { textContent: 'Old one B' } });
  update({ isEditing: true, initialValue: 'An one' });
  update({ isEditing: false, initialValue: 'An one' });
  expect(dispatch).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ updates: [{ id: 'a', changes: { title: 'Old one B' } }] }),
  );
});

it('forgets an old title that was cleared before a visit to another window', () => {
  const { dispatch, update } = renderTitle({ isEditing: true });
  const editor = screen.getByRole('textbox');
  editor.focus();
  fireEvent.input(editor, { target: { textContent: '' } });
  fireEvent.blur(editor);
  fireEvent.input(editor, { target: { textContent: 'New' } });
  update({ isEditing: false });
  expect(dispatch).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ updates: [{ id: 'a', changes: { title: 'New' } }] }),
  );
});

it.each([
  ['returns the focus to a title that stands alone', false, 'Old one'],
  ['leaves the keyboard to the selected element', true, ''],
])('%s after a key has ended the edit', (_name, isSelected, focused) => {
  const { update } = renderTitle({ isEditing: true, isSelected });
  screen.getByRole('textbox').focus();
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' });
  update({ isEditing: false, isSelected });
  expect(document.querySelector(':focus')?.textContent ?? '').toBe(focused);
});

it.each(['Enter', 'Escape'])('goes on when %s only ends a conversion, as Safari tells by the key code', (key) => {
  const { onStopEditing } = renderTitle({ isEditing: true });
  fireEvent.keyDown(screen.getByRole('textbox'), { key, keyCode: 229 });
  expect(onStopEditing).not.toHaveBeenCalled();
  fireEvent.keyDown(screen.getByRole('textbox'), { key });
  expect(onStopEditing).toHaveBeenCalledOnce();
});

it('leaves undo to the application until something has been typed', () => {
  const { onStopEditing } = renderTitle({ isEditing: true });
  const editor = screen.getByRole('textbox');
  fireEvent.input(editor, { target: { textContent: 'Old one B' } });
  expect(fireEvent.keyDown(editor, { key: 'z', ctrlKey: true })).toBe(true);
  fireEvent.input(editor, { target: { textContent: 'Old one' } });
  expect(fireEvent.keyDown(editor, { key: 'z', ctrlKey: true })).toBe(false);
  expect(onStopEditing).toHaveBeenCalledOnce();
});

it('starts no edit with the click that selects the element', () => {
  const { onStartEditing, update } = renderTitle({ selectFirst: true });
  for (const starts of [0, 1]) {
    fireEvent.pointerDown(screen.getByText('Old one'));
    update({ selectFirst: true, isSelected: true });
    fireEvent.click(screen.getByText('Old one'));
    expect(onStartEditing).toHaveBeenCalledTimes(starts);
  }
});

it('is copied as plain text, without the bold look that a title has', () => {
  renderTitle({ isEditing: true });
  const editor = screen.getByRole('textbox');
  window.getSelection()?.selectAllChildren(editor);
  const setData = vi.fn();
  const isLeftToBrowser = fireEvent.copy(editor, { clipboardData: { setData } });
  expect(setData).toHaveBeenCalledExactlyOnceWith('text/plain', 'Old one');
  expect(isLeftToBrowser).toBe(false);
});
