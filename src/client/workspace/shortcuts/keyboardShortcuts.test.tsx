import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, onTestFinished, vi } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import {
  getElementType,
  getParentId,
  getPosition,
  getScore,
  isLocked,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { Modal } from '../../components/modal/Modal.tsx';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getIsAnnotationModeEnabled } from '../../element/drawing/annotation/annotationSelector.ts';
import { editingComplete } from '../../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { setElementFilter } from '../../element/elementFilter/elementFilterActions.ts';
import { getIsElementFilterActive } from '../../element/elementFilter/elementFilterSelector.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { updatePlatformDetails } from '../../platform/platformActions.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { EditTakenToast } from '../../remoteActivity/EditTakenToast.tsx';
import { createBoardStore } from '../../testing/boardStore.ts';
import { loadTestElements, updateElementAcl } from '../../testing/elementActions.ts';
import { typesCharacter } from '../../utils/keyboard/keyBindings.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { onboardingFinish, onboardingSetStep } from '../onboarding/onboardingActions.ts';
import { DEFAULT_DISABLE_SELECTORS } from '../onboarding/steps/onboardingStepsUtils.ts';
import { InputMethodField } from './InputMethodField.tsx';
import { bindShortcuts } from './keyboardShortcuts.ts';

const content = { textContent: 'Milk' };
const CTRL = { ctrlKey: true };
const CTRL_SHIFT = { ctrlKey: true, shiftKey: true };

const press = (key: string, fields?: KeyboardEventInit, target: Element = document.body) =>
  fireEvent.keyDown(target, { key, ...fields });

function setUp(...selected: string[]) {
  const store = createBoardStore(
    ...['a', 'b', 'c'].map((id, order) => ({ id, content, location: onCanvas('board', 10, 10, order * 100) })),
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 200, 200, 50) },
    { id: 'inner', elementType: 'BOARD', content: { title: 'Inner' }, location: inList('board') },
    ...['1', '2', '3'].map((id, score) => ({ id, content, location: inList('column', score * 1000) })),
  );
  store.dispatch(selectOnlyElements({ ids: selected }));
  onTestFinished(bindShortcuts(store));
  return { ...store, editedId: () => getCurrentlyEditingId(store.getState()) };
}

it('selects all, deletes, undoes and redoes, on a layout without Latin letters too', () => {
  const { element, selectedIds } = setUp();
  press('a', CTRL);
  expect(selectedIds().sort()).toEqual(['a', 'b', 'c', 'column']);
  press('Delete');
  expect([getParentId(element('a')), selectedIds()]).toEqual(['board-trash', []]);
  press('я', { ...CTRL, code: 'KeyZ' });
  expect(getParentId(element('a'))).toBe('board');
  press('Z', CTRL_SHIFT);
  expect(getParentId(element('a'))).toBe('board-trash');
});

it('deletes what is selected, but not the board in view or one around it', () => {
  const { element, dispatch } = setUp('a', 'inner', 'board');
  dispatch(currentBoardIdSet({ boardId: 'inner' }));
  press('Delete');
  expect(['a', 'inner'].map((id) => getParentId(element(id)))).toEqual(['inner-trash', 'board']);
});

it('nudges, a held key in one step, and leaves the arrows to the browser when nothing can move', () => {
  const { element } = setUp('a');
  press('ArrowUp', { shiftKey: true });
  press('ArrowRight');
  press('ArrowRight', { repeat: true });
  expect(getPosition(element('a'))).toEqual({ x: 12, y: 5, score: 0 });
  press('z', CTRL);
  expect(getPosition(element('a'))).toEqual({ x: 10, y: 5, score: 0 });

  press('Dead', { altKey: true, code: 'Backquote' });
  expect([isLocked(element('a')), press('ArrowDown'), getPosition(element('a'))?.y]).toEqual([true, true, 5]);
});

it.each([
  [['a'], 'ArrowUp', 'bac'],
  [['a', 'b'], 'ArrowUp', 'cab'],
  [['c'], 'ArrowUp', 'abc'],
  [['c'], 'ArrowDown', 'acb'],
  [['b', 'c'], 'ArrowDown', 'bca'],
])('restacks %j by %s among what overlaps it: %s', (selected, key, expected) => {
  const { element } = setUp(...selected);
  press(key, CTRL_SHIFT);
  expect(['a', 'b', 'c'].sort((x, y) => Number(getScore(element(x))) - Number(getScore(element(y)))).join('')).toBe(
    expected,
  );
});

it('puts copies next to their originals and selects them', () => {
  const { getState, element, selectedIds } = setUp('1', '2', 'a');
  press('d', CTRL);
  const copies = selectedIds();
  const list = getElementChildIdsSorted()(getState(), { elementId: 'column' });
  expect(list.map((id) => (copies.includes(id) ? '+' : id)).join('')).toBe('1+2+3');
  expect(copies.map((id) => getPosition(element(id)))).toContainEqual(expect.objectContaining({ x: 12, y: 12 }));
});

it('makes a note below the selected one, ready for typing', () => {
  const { element, selectedIds, editedId } = setUp('a');
  press('Enter', CTRL);
  const [id = ''] = selectedIds();
  expect([editedId(), getPosition(element(id))?.x]).toEqual([id, 10]);
  expect(getPosition(element(id))?.y).toBeGreaterThan(13);
});

it('edits on Return; Escape leaves the text, then the selection, then the search', () => {
  const { selectedIds, editedId, dispatch, getState } = setUp('a');
  dispatch(setElementFilter({ query: 'milk' }));
  press('Enter');
  expect(editedId()).toBe('a');
  press('Escape');
  expect([editedId(), selectedIds()]).toEqual([null, ['a']]);
  press('Escape');
  expect([selectedIds(), getIsElementFilterActive(getState())]).toEqual([[], true]);
  press('Escape');
  expect(getIsElementFilterActive(getState())).toBe(false);
});

it('makes one column after another, although the last one is still selected', () => {
  const { element, selectedIds } = setUp('column');
  press('g', { ctrlKey: true, altKey: true });
  const [id = ''] = selectedIds();
  expect([id === 'column', getElementType(element(id))]).toEqual([false, 'COLUMN']);
});

it.each(['IMAGE', 'SKETCH', 'ANNOTATION'] as const)('waits for no editor after Return on %s', (elementType) => {
  const { dispatch, editedId } = setUp();
  dispatch(loadTestElements({ id: 'x', elementType, location: onCanvas('board') }));
  dispatch(selectOnlyElements({ ids: ['x'] }));
  press('Enter');
  expect(editedId()).toBeNull();
});

it('keeps what is typed on a selected note for its editor, and does not delete the note meanwhile', () => {
  const { element, editedId } = setUp('a');
  for (const key of [' ', 'O', 'h', ' ', '!', 'Backspace']) press(key);
  expect([editedId(), typingBufferSingleton.getChars(), getParentId(element('a'))]).toEqual(['a', ' Oh !', 'board']);
});

it.each([
  ['typed into a field', 31, 'input', ''],
  ['pressed by a reader', 1, 'div', ''],
  ['pressed in a popup', 31, 'div', 'OutsideClickManager'],
])('changes nothing for keys %s', (_name, permission, tag, className) => {
  const { dispatch, getState, editedId } = setUp('a');
  dispatch(updateElementAcl({ id: 'board', acl: { ada: permission } }));
  const before = getElements(getState());
  const target = document.body.appendChild(Object.assign(document.createElement(tag), { className }));
  for (const key of ['x', 'Enter', 'ArrowUp', 'Backspace']) press(key, {}, target);
  for (const key of ['d', 'Enter']) press(key, CTRL, target);
  expect(getElements(getState())).toBe(before);
  expect(editedId()).toBeNull();
});

it('does nothing with the rest of a sentence whose note somebody has taken away, but goes on in another field', () => {
  const { getState, ...store } = setUp();
  store.dispatch(editingComplete('a', 'bob'));
  render(
    <Provider store={{ ...store, getState }}>
      <EditTakenToast elementId="a" />
      <input aria-label="Search" />
    </Provider>,
  );
  expect(press('d'), 'a letter for the board').toBe(false);
  expect([press('F5'), press('r', CTRL)], 'commands of the browser').toEqual([true, true]);
  expect(press('s', CTRL), 'the browser would save the page').toBe(false);
  expect(getIsAnnotationModeEnabled(getState())).toBe(false);
  expect(press('d', {}, screen.getByLabelText('Search')), 'a letter for the search').toBe(true);
  press('Escape');
  press('d');
  expect(getIsAnnotationModeEnabled(getState())).toBe(true);
});

it('undoes what somebody has taken away, but not in the middle of a sentence', () => {
  const { element, getState, ...store } = setUp('a');
  press('Delete');
  store.dispatch(editingComplete('a', 'bob'));
  render(
    <Provider store={{ ...store, getState }}>
      <EditTakenToast elementId="a" />
    </Provider>,
  );
  press('d');
  press('z', CTRL);
  expect(getParentId(element('a'))).toBe('board-trash');
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 2500);
  onTestFinished(() => clock.mockRestore());
  press('z', CTRL);
  expect(getParentId(element('a'))).toBe('board');
});

it('leaves the board alone behind a dialog, also when the button that had the focus is gone', () => {
  const { element, dispatched, ...store } = setUp('inner');
  const { unmount } = render(
    <Provider store={store as never}>
      <Modal />
    </Provider>,
  );
  const before = [...dispatched];
  for (const key of ['Delete', ' ']) press(key);
  expect(dispatched).toEqual(before);
  unmount();
  press('Delete');
  expect(getParentId(element('inner'))).toBe('board-trash');
});

it('does not draw while a tour has taken the drawing tool away', () => {
  const { dispatch, getState } = setUp();
  dispatch(onboardingSetStep({ id: 'first', disable: { selectors: DEFAULT_DISABLE_SELECTORS } }));
  press('p');
  expect(getIsAnnotationModeEnabled(getState())).toBe(false);
  dispatch(onboardingFinish());
  press('p');
  expect(getIsAnnotationModeEnabled(getState())).toBe(true);
});

it.each([
  ['@', true],
  ['ą', true],
  ['i', false],
])('takes Control, Alt and %j for typing: %s', (key, expected) => {
  expect(typesCharacter(new KeyboardEvent('keydown', { key, ctrlKey: true, altKey: true }))).toBe(expected);
});

it('takes Alt for typing on a Mac only: elsewhere, Alt+D leads to the address bar in every script', () => {
  const { dispatch, editedId } = setUp('a');
  for (const key of ['d', 'в']) press(key, { altKey: true });
  expect(editedId()).toBeNull();
  const { os } = platformSingleton;
  dispatch(updatePlatformDetails({ os: 'macOS' }));
  onTestFinished(() => void dispatch(updatePlatformDetails({ os })));
  press('1', { altKey: true });
  expect(editedId(), 'a Lithuanian digit').toBe('a');
});

it('has a field for input methods on the selected note, which leaves the other keys to the board', () => {
  const { element, editedId, ...store } = setUp('a');
  store.dispatch(updatePlatformDetails({ features: { ...platformSingleton.features, isTouch: false } }));
  render(
    <Provider store={store as never}>
      <InputMethodField />
    </Provider>,
  );
  const getField = () => screen.getByLabelText('Text', { selector: 'textarea' });
  const field = getField();
  expect(document.activeElement).toBe(field);
  expect(press('Enter', { shiftKey: true }, field), 'no new line').toBe(false);
  fireEvent.input(field, { target: { value: 'に' }, isComposing: true });
  expect(editedId()).toBeNull();
  fireEvent.input(field, { target: { value: '日本' }, isComposing: true });
  fireEvent.compositionEnd(field);
  expect([editedId(), typingBufferSingleton.getChars().trim()]).toEqual(['a', '日本']);

  act(() => void store.dispatch(editingComplete('a')));
  const node = document.body.appendChild(document.createElement('div'));
  node.dataset.elementId = 'a';
  node.tabIndex = -1;
  node.ariaLabel = 'Text';
  node.focus();
  expect(document.activeElement, 'an element that has the focus is read out').toBe(node);
  node.blur();
  fireEvent.compositionStart(getField());
  node.focus();
  expect(document.activeElement, 'but would keep an input method from working').toBe(getField());
  node.remove();

  press('Delete', {}, getField());
  expect(getParentId(element('a'))).toBe('board-trash');
});
