import { act, fireEvent, render, screen } from '@testing-library/react';
import { EditorState } from 'draft-js';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { getEditorType, type RichText } from '#common/documentEditor/getEditorType.ts';
import type { RawBlock, RawContent } from '#common/documentEditor/rawContent.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { EditorType } from '#common/elements/elementTypes.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import type { EditOf } from '../../element/drafts/keepDraft.ts';
import { hidePage } from '../../element/drafts/testing/hidePage.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import type { LiveTextProps } from '../documentEditor/elementTextTypes.ts';
import { configureTiptapEditorStore } from '../documentEditor/store/configureTiptapEditorStore.ts';
import { TiptapEditorStoreProvider } from '../documentEditor/store/TiptapEditorStoreProvider.tsx';
import { BlockLiveText } from './BlockLiveText.tsx';
import { toRawContent } from './customRichUtils/rawConversion.ts';
import { createSelection } from './customRichUtils/selection.ts';
import { replaceSelectionWithText } from './customRichUtils/text.ts';
import { getActiveBlockEditor } from './store/activeBlockEditor.ts';
import {
  editorColorStyleChange,
  editorEntityChange,
  editorEntityRemove,
  editorStateChanged,
  editorStyleChange,
} from './store/editorActions.ts';
import { editorStore, getEditorState } from './store/editorStore.ts';
import { DEFAULT_SAVE_TIMEOUT } from './textConstants.ts';

/** The blocks' keys are their positions. */
const blocks = (...parts: Partial<RawBlock>[]): RawContent => ({
  entityMap: { 0: { type: 'mention', mutability: 'IMMUTABLE', data: { mention: { id: 'mira' } } } },
  blocks: parts.map((part, index) => ({
    ...{ key: `${index}`, type: 'unstyled', text: '', depth: 0, inlineStyleRanges: [], entityRanges: [], data: {} },
    ...part,
  })),
});

function createView(more: Partial<LiveTextProps> = {}) {
  const saved: RichText[] = [];
  const store = createAppStore([], stateAfter(currentBoardIdSet({ boardId: 'board' })));
  const nodeEditorStore = configureTiptapEditorStore();
  const draw = (stored: unknown) => (
    <Provider store={store}>
      <TiptapEditorStoreProvider store={nodeEditorStore}>
        <BlockLiveText
          {...{ textContent: stored, content: toTiptapContent(stored), startCaret: { current: null } }}
          saveContent={(content) => saved.push(content)}
          isEditable
          isEditing
          {...more}
        />
      </TiptapEditorStoreProvider>
    </Provider>
  );
  return { saved, draw };
}

function edit(textContent: unknown, more?: Partial<LiveTextProps>) {
  const { saved, draw } = createView(more);
  const { rerender, unmount } = render(draw(textContent));
  return { saved, stop: unmount, receive: (stored: unknown) => rerender(draw(stored)) };
}

const getState = () => getEditorState() as EditorState;
const getBlocks = () => toRawContent(getState().getCurrentContent()).blocks;
const getLines = () => getBlocks().map(({ type, text }) => (type === 'unstyled' ? text : `${type}:${text}`));
const command = (action: Parameters<typeof editorStore.dispatch>[0]) => act(() => void editorStore.dispatch(action));
const type = (text: string) => command(editorStateChanged(replaceSelectionWithText(getState(), text)));

type Place = [block: number, offset: number];
function select(start: Place, end = start) {
  const [from, to] = [start, end].map(([block, offset]) => ({ key: `${block}`, offset }));
  command(editorStateChanged(EditorState.forceSelection(getState(), createSelection(from, to))));
}

const KEY_CODES = { Backspace: 8, Tab: 9, Enter: 13, ArrowLeft: 37, ArrowRight: 39, Delete: 46 };
type Key = keyof typeof KEY_CODES;
const press = (key: Key, shiftKey = false) =>
  fireEvent.keyDown(screen.getByRole('textbox'), { key, keyCode: KEY_CODES[key], which: KEY_CODES[key], shiftKey });

// The editor restores the scroll position when it takes the focus, which jsdom cannot.
window.scrollTo = () => {};
afterEach(() => vi.useRealTimers());

it('saves after a while and when editing stops, but never a text that nobody changed', () => {
  vi.useFakeTimers();
  const { saved, stop } = edit('a');
  type('b');
  act(() => void vi.advanceTimersByTime(DEFAULT_SAVE_TIMEOUT));
  type('c');
  stop();
  expect([saved.map(getEditorJsonText), getEditorState()]).toEqual([['ab', 'abc'], null]);

  const untouched = edit(blocks({ text: 'a\tb' }));
  untouched.stop();
  expect(untouched.saved).toEqual([]);
});

it('keeps what is not saved yet on the device while its page is hidden, and no longer', async () => {
  const { stop } = edit('tree ', { place: { elementId: 'note', field: 'caption' } });
  type('a');
  fireEvent.compositionStart(screen.getByRole('textbox'));
  screen.getByText('tree a').append('き');
  const kept = (await hidePage()) as EditOf<'content'>[];
  expect(kept.map(({ before, changes }) => [before.caption, changes.caption].map(getEditorJsonText))).toEqual([
    ['tree ', 'tree aき'],
  ]);
  stop();
  expect(await hidePage()).toEqual([]);
});

it('leaves the undo of what is saved to the application', () => {
  edit('a');
  type('b');
  act(() => getActiveBlockEditor()?.save());
  type('c');
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'z', keyCode: 90, which: 90, ctrlKey: true });
  expect([getLines(), getState().getUndoStack().size]).toEqual([['ab'], 0]);
});

it('saves what an input method is still composing', () => {
  const { saved, stop } = edit('tree ');
  fireEvent.compositionStart(screen.getByRole('textbox'));
  screen.getByText('tree').append('き');
  stop();
  expect(saved.map(getEditorJsonText)).toEqual(['tree き']);
});

describe('when somebody else writes into the text', () => {
  const oneTree = blocks({ text: 'one tree' });

  it('keeps the words of both, and takes back only its own', () => {
    const { saved, receive, stop } = edit(oneTree);
    type(' here');
    select([0, 3]);
    type(' old');
    receive(blocks({ text: 'Plant one tree' }, { text: 'Dig' }));
    expect([getLines(), getState().getSelection().getFocusOffset()]).toEqual([['Plant one old tree here', 'Dig'], 13]);

    const undo = () => command(editorStateChanged(EditorState.undo(getState())));
    undo();
    expect([getLines(), getState().getSelection().getFocusOffset()]).toEqual([['Plant one tree here', 'Dig'], 9]);
    undo();
    expect(getLines()).toEqual(['Plant one tree', 'Dig']);
    command(editorStateChanged(EditorState.redo(getState())));
    stop();
    expect(saved.map(getEditorJsonText)).toEqual(['Plant one tree here\nDig']);
  });

  it('keeps their words when a step is redone that was undone before they came', () => {
    const { receive } = edit(oneTree);
    type(' here');
    command(editorStateChanged(EditorState.undo(getState())));
    receive(blocks({ text: 'Plant one tree' }));
    receive(blocks({ text: 'Plant one tree' }, { text: 'Dig' }));
    expect(getLines()).toEqual(['Plant one tree', 'Dig']);
    command(editorStateChanged(EditorState.redo(getState())));
    expect(getLines()).toEqual(['Plant one tree here', 'Dig']);
  });

  it('lets a composition end first', () => {
    const { saved, receive, stop } = edit(oneTree);
    fireEvent.compositionStart(screen.getByRole('textbox'));
    screen.getByText('one tree').append('き');
    receive(blocks({ text: 'Plant one tree' }));
    expect(getLines()).toEqual(['one tree']);
    stop();
    expect(saved.map(getEditorJsonText)).toEqual(['Plant one treeき']);
  });

  it('leaves caret and history alone when only the blocks’ keys are new', () => {
    const { receive } = edit('one');
    type(' tree');
    act(() => getActiveBlockEditor()?.save());
    const before = getState();
    receive('one tree');
    expect(getState()).toBe(before);
  });
});

it('keeps styles on their characters behind tabs and emoji', () => {
  edit(blocks({ text: '🌳\tb', inlineStyleRanges: [{ offset: 3, length: 1, style: 'BOLD' }] }));
  expect(screen.getByText('b').parentElement?.style.fontWeight).not.toBe('');
  expect(getBlocks()[0]).toMatchObject({ text: '🌳    b', inlineStyleRanges: [{ offset: 6, length: 1 }] });
});

it('shows all of a text whose blocks share a key', () => {
  edit(blocks({ key: 'k', text: 'a' }, { key: 'k', text: 'b' }));
  expect(getLines()).toEqual(['a', 'b']);
});

it('enters what was typed while it was loading', async () => {
  typingBufferSingleton.addChar('b\nc');
  edit('a');
  await act(() => delay(0));
  expect([getLines(), typingBufferSingleton.hasChars()]).toEqual([['ab', 'c'], false]);
});

it('keeps what was typed while it was loading when the next key comes at once', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  const { promise: isPressed, resolve } = Promise.withResolvers<void>();
  /** The key comes later than the text from the buffer, and sooner than what React leaves for after the drawing. */
  async function pressKey(editor: HTMLDivElement | null) {
    for (let turn = 0; editor && turn < 20; turn++) await null;
    if (editor) fireEvent.keyPress(screen.getByRole('textbox'), { key: 'c', charCode: 99, which: 99 });
    resolve();
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  typingBufferSingleton.addChar('ab');
  root.render(createView({ editorRef: (editor) => void pressKey(editor) }).draw(''));
  onTestFinished(() => {
    root.unmount();
    vi.unstubAllGlobals();
  });
  await isPressed;
  await vi.waitFor(() => expect(getLines()).toEqual(['abc']));
});

it('follows a text that the node editor saved, and does not turn it back into blocks', () => {
  const { saved, receive, stop } = edit('old');
  receive(toTiptapContent('new'));
  type('er');
  receive(toTiptapContent('a new tree'));
  stop();
  expect(saved.map((text) => [getEditorType(text), getEditorJsonText(text)])).toEqual([
    [EditorType.JsonContent, 'a newer tree'],
  ]);
});

const heading = { type: 'header-one', text: 'a' } as const;
const bullet = { type: 'unordered-list-item' } as const;

it.each<[string, Partial<RawBlock>[], Place[], Key, boolean, string[]]>([
  ['ends a heading', [heading], [[0, 1]], 'Enter', false, ['header-one:a', '']],
  ['ends a list', [bullet], [[0, 0]], 'Enter', false, ['']],
  ['breaks a line', [heading], [[0, 1]], 'Enter', true, ['header-one:a\n']],
  ['makes a first block plain', [heading], [[0, 0]], 'Backspace', false, ['a']],
  [
    'removes a whole line',
    [heading, { text: 'b' }],
    [
      [0, 0],
      [1, 0],
    ],
    'Delete',
    false,
    ['b'],
  ],
  [
    'indents lines',
    [{ text: 'a\nb\nc' }],
    [
      [0, 1],
      [0, 2],
    ],
    'Tab',
    false,
    ['    a\n    b\nc'],
  ],
  [
    'outdents lines',
    [{ text: '    a\n b' }],
    [
      [0, 2],
      [0, 8],
    ],
    'Tab',
    true,
    ['a\n b'],
  ],
])('%s', (_name, parts, [start, end], key, shiftKey, expected) => {
  edit(blocks(...parts));
  select(start, end);
  press(key, shiftKey);
  expect(getLines()).toEqual(expected);
});

it.each([
  [{}, 0],
  [{ 'ignore-for-delete': true }, 1],
])('with %j, Backspace in an empty heading asks for removal %i times', (data, count) => {
  const onEmptyBackspace = vi.fn();
  edit(blocks({ type: 'header-one', data }), { onEmptyBackspace });
  press('Backspace');
  expect(onEmptyBackspace).toHaveBeenCalledTimes(count);
});

it('steps over a mention', () => {
  edit(blocks({ text: 'a @Mira b', entityRanges: [{ offset: 2, length: 5, key: 0 }] }));
  select([0, 2]);
  press('ArrowRight');
  expect(getState().getSelection().getFocusOffset()).toBe(7);
  press('ArrowLeft', true);
  expect(getState().getSelection().serialize()).toMatch(/Anchor: 0:7, Focus: 0:2, Is Backward: true/);
});

it('takes styles, colours and links from the toolbar', () => {
  const link = (url: string) => editorEntityChange({ entityType: 'LINK', mutability: 'MUTABLE', data: { url } });
  edit(blocks({ text: 'oak tree', inlineStyleRanges: [{ offset: 0, length: 3, style: 'TEXT-red' }] }));
  select([0, 0], [0, 3]);
  command(editorStyleChange({ styleCommand: 'BOLD' }));
  command(editorColorStyleChange({ addedStyles: ['TEXT-blue'], removedStyles: ['TEXT-red'] }));
  expect(getBlocks()[0].inlineStyleRanges.map(({ style }) => style)).toEqual(['BOLD', 'TEXT-blue']);

  command(link('https://a.example'));
  expect(getState().getSelection().serialize()).toMatch(/Anchor: 0:3, Focus: 0:3/);
  select([0, 1]);
  command(link('https://b.example'));
  expect(screen.getByText('oak').closest('a')?.host).toBe('b.example');
  command(editorStateChanged(EditorState.undo(getState())));
  expect(screen.getByText('oak').closest('a')?.host).toBe('a.example');

  select([0, 1]);
  command(editorEntityRemove());
  expect(getBlocks()[0].entityRanges).toEqual([]);
});

it('sends a comment with Return, and an empty one never', () => {
  const sent: RichText[] = [];
  edit('a', { kind: 'comment', onSubmit: (text) => sent.push(text) });
  press('Enter');
  press('Enter');
  expect([sent.map(getEditorJsonText), getLines()]).toEqual([['a'], ['']]);
});
