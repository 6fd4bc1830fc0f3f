import { act, fireEvent, render, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { Provider } from 'react-redux';
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { CardLiveEditor } from '../../element/card/editor/CardLiveEditor.tsx';
import { TitleLiveEditor } from '../../element/titleEditor/TitleLiveEditor.tsx';
import { updatePlatformDetails } from '../../platform/platformActions.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { ElementText, type ElementTextProps } from './ElementText.tsx';
import { createLazyEditor } from './lazyEditor.ts';
import { configureTiptapEditorStore } from './store/configureTiptapEditorStore.ts';
import { TiptapEditorStoreProvider } from './store/TiptapEditorStoreProvider.tsx';
import { typeText } from './testing/typeText.ts';

/** A selected text whose editor has not arrived yet. */
function show(initial: Partial<ElementTextProps>) {
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const saved: string[] = [];
  const store = createAppStore([createThunkMiddleware()]);
  store.dispatch(updatePlatformDetails({ features: { ...platformSingleton.features, isTouch: false } }));
  const editorStore = configureTiptapEditorStore();
  const props: ElementTextProps = {
    ...{ className: 'Text', textContent: 'old', isEditable: true, isEditing: false, isSingleSelected: true },
    lazyEditor: createLazyEditor(() => arrival.then(() => CardLiveEditor)),
    saveContent: (content) => saved.push(getEditorJsonText(content)),
    ...initial,
  };
  const draw = () => (
    <Provider store={store}>
      <TiptapEditorStoreProvider store={editorStore}>
        <ElementText {...props} />
      </TiptapEditorStoreProvider>
    </Provider>
  );
  const { rerender, container } = render(draw());

  return {
    saved,
    container,
    loadEditor: () => act(async () => arrive()),
    getActiveEditor: () => editorStore.getState().activeEditor?.instance as Editor,
    update(changes: Partial<ElementTextProps>) {
      Object.assign(props, changes);
      rerender(draw());
    },
  };
}

const typeEarly = (value: string) => fireEvent.input(document.activeElement as Element, { target: { value } });

// The editor measures ranges, which jsdom cannot.
beforeAll(() => {
  Object.assign(Range.prototype, { getClientRects: () => [], getBoundingClientRect: () => new DOMRect() });
});
afterEach(() => vi.restoreAllMocks());

it('replays what was typed while the editor was loading', async () => {
  const { loadEditor, getActiveEditor } = show({ textContent: null, isEditing: true });
  typeEarly('- a\nb');
  await loadEditor();
  expect(getActiveEditor().getHTML()).toBe(
    '<ul class="list-el"><li dir="auto"><p>a</p></li><li dir="auto"><p>b</p></li></ul>',
  );
});

it('has the keys that were pressed meanwhile do what they do in the editor', async () => {
  const { loadEditor, getActiveEditor } = show({ textContent: null, isEditing: true });
  const press = (key: string) => fireEvent.keyDown(document.activeElement as Element, { key });
  typeEarly('- a');
  expect(['Enter', 'Tab'].map(press)).toEqual([false, false]);
  typeEarly('b');
  await loadEditor();
  expect([...getActiveEditor().view.dom.querySelectorAll('li li')].map((item) => item.textContent)).toEqual(['b']);
});

it('lets an input method finish its word before the editor takes the focus', async () => {
  const { loadEditor, getActiveEditor } = show({ textContent: null, isEditing: true });
  const field = document.activeElement as Element;
  fireEvent.compositionStart(field);
  typeEarly('녀');
  await loadEditor();
  expect(document.activeElement).toBe(field);

  typeEarly('녀자');
  await act(async () => fireEvent.compositionEnd(field));
  expect([document.activeElement, getActiveEditor().getText()]).toEqual([getActiveEditor().view.dom, '녀자']);
});

it('has the caret in its place before it takes the focus', async () => {
  const { loadEditor, getActiveEditor } = show({ isEditing: true });
  let textBeforeCaret: string | undefined;
  const readCaret = () => {
    const range = document.createRange();
    range.selectNodeContents(document.activeElement as Element);
    const { anchorNode, anchorOffset } = window.getSelection() as Selection;
    range.setEnd(anchorNode as Node, anchorOffset);
    textBeforeCaret = String(range);
  };
  document.addEventListener('focusin', readCaret, { once: true });
  await loadEditor();
  expect([textBeforeCaret, document.activeElement]).toEqual(['old', getActiveEditor().view.dom]);
});

/** The browser moves the caret at once, and tells the editor later. */
const placeCaretAtStart = ({ dom }: Editor['view']) =>
  window.getSelection()?.collapse(dom.querySelector('p')?.firstChild ?? null, 0);

it('types where a key has put the caret, however soon after the focus, and whatever arrives in between', async () => {
  const { loadEditor, getActiveEditor, update } = show({ isEditing: true });
  await loadEditor();
  const { view } = getActiveEditor();
  function pressHome() {
    fireEvent.keyDown(view.dom, { key: 'Home' });
    placeCaretAtStart(view);
  }

  pressHome();
  fireEvent.keyDown(view.dom, { key: 'a' });
  expect(view.state.selection.head).toBe(1);

  getActiveEditor().commands.setTextSelection(4);
  pressHome();
  update({ textContent: 'old tree' });
  expect(view.state.selection.head).toBe(1);
});

it('types where the text was left, however soon after a field has given the focus back', async () => {
  const { loadEditor, getActiveEditor } = show({ isEditing: true });
  await loadEditor();
  const { view } = getActiveEditor();

  view.dom.blur();
  view.dom.focus();
  placeCaretAtStart(view);
  fireEvent.keyDown(view.dom, { key: 'a' });
  expect([view.state.selection.head, window.getSelection()?.anchorOffset]).toEqual([4, 3]);
});

it('saves what was typed when editing ends before the editor has loaded', () => {
  const { update, saved } = show({ isEditing: true });
  typeEarly('er');
  update({ isEditing: false, isSingleSelected: false });
  expect([saved, typingBufferSingleton.hasChars()]).toEqual([['older'], false]);
});

it('joins what is typed with a change from elsewhere, and undoes only what was typed', async () => {
  const { loadEditor, getActiveEditor, update, saved, container } = show({ isEditing: true });
  await loadEditor();
  const editor = getActiveEditor();
  typeText(editor, 'er');
  update({ textContent: 'an old tree' });
  expect([editor.getText(), editor.state.selection.head]).toEqual(['an older tree', 'an older'.length + 1]);

  editor.commands.undo();
  expect(editor.getText()).toBe('an old tree');
  editor.commands.redo();
  update({ isEditing: false });
  expect([container.textContent, saved, getActiveEditor()]).toEqual(['an older tree', ['an older tree'], undefined]);
});

it('shows a change from elsewhere under the caret, and does not save it back', async () => {
  const { loadEditor, update, saved, container } = show({ isEditing: true });
  await loadEditor();
  update({ textContent: 'remote' });
  expect(container.textContent).toBe('remote');
  update({ isEditing: false, isSingleSelected: false });
  expect([saved, container.querySelector('[contenteditable]')]).toEqual([[], null]);
});

it('keeps the focus, and each line, of what is typed before there is an editor', () => {
  const saveTypedLines = vi.fn();
  const { update } = show({ isEditing: true, kind: 'task', saveTypedLines });
  const catcher = screen.getByRole('textbox', { name: 'Text' });
  expect(fireEvent.keyDown(catcher, { key: 'Tab' })).toBe(false);
  fireEvent.input(catcher, { target: { value: 'a\nb' } });
  update({ isEditing: false });
  expect(saveTypedLines).toHaveBeenCalledExactlyOnceWith('\ta\nb');
});

it('saves each state when it saves twice before the view is drawn again', async () => {
  const { loadEditor, getActiveEditor, saved } = show({ isEditing: true });
  await loadEditor();
  act(() => {
    typeText(getActiveEditor(), ' tree');
    getActiveEditor().commands.flushPendingUpdate();
    getActiveEditor().chain().deleteRange({ from: 4, to: 9 }).flushPendingUpdate().run();
  });
  expect(saved).toEqual(['old tree', 'old']);
});

it('leaves a word alone that is being composed, and saves what arrived meanwhile with it', async () => {
  const { loadEditor, getActiveEditor, update, saved } = show({ isEditing: true });
  await loadEditor();
  const { dom } = getActiveEditor().view;
  // The next word begins before the editor has done with the last one.
  for (const event of [fireEvent.compositionStart, fireEvent.compositionEnd, fireEvent.compositionStart]) event(dom);
  await act(() => delay(150));
  typeText(getActiveEditor(), 'er');
  update({ textContent: 'an old tree' });
  expect(getActiveEditor().getText()).toBe('older');
  act(() => getActiveEditor().destroy());
  expect(saved).toEqual(['an older tree']);
});

it.each([true, false])('ticks a box without an editor only if the text is editable: %s', (isEditable) => {
  const saveContent = vi.fn();
  show({ textContent: { blocks: [{ type: 'checklist', text: 'a' }] }, isEditable, saveContent });
  fireEvent.click(screen.getByRole('checkbox'));
  expect(JSON.stringify(saveContent.mock.calls).includes('"checked":true')).toBe(isEditable);
});

it('pastes lines into a title as one, with the blank before them', async () => {
  const lazyEditor = createLazyEditor(async () => TitleLiveEditor);
  const { getActiveEditor } = show({ kind: 'title', textContent: 'Wood', isEditing: true, lazyEditor });
  await act(lazyEditor.load);
  getActiveEditor().view.pasteText(' nails\nand glue\n', new Event('paste') as ClipboardEvent);
  expect(getActiveEditor().getText()).toBe('Wood nails and glue');
});

it.each([
  ['title', 'New To-do List'],
  ['rich', undefined],
] as const)('shows a reader the placeholder of an empty text of the kind %s: %s', (kind, shown) => {
  const { container } = show({ kind, textContent: '', placeholder: 'New To-do List', isEditable: false });
  expect(container.querySelector<HTMLElement>('[data-placeholder]')?.dataset.placeholder).toBe(shown);
});

it('opens a link instead of starting to edit, and leaves the next key to the board', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const startEditing = vi.fn();
  show({ textContent: 'see Example.com:8080', startEditing });
  const link = screen.getByRole('link');
  link.focus();
  fireEvent.click(link, { detail: 1 });
  expect([open.mock.calls[0][0], startEditing.mock.calls]).toEqual(['https://example.com:8080/', []]);
  expect(document.activeElement).toBe(document.body);
});

it('marks the hits of a search in the editor, until the search ends', async () => {
  const { loadEditor, container, update } = show({ textContent: 'Café', searchQuery: 'cafe', isEditing: true });
  const findMark = () => container.querySelector('[contenteditable] .SearchHighlightSpan');
  await loadEditor();
  expect(findMark()?.textContent).toBe('Café');
  update({ searchQuery: undefined });
  expect(findMark()).toBeNull();
});
