import type { Editor } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { expect, it, onTestFinished } from 'vitest';
import type { JsonNode } from '#common/documentEditor/jsonContent.ts';
import { getCommonTiptapExtensions } from '../extensions/commonExtensions.ts';
import { createElementEditor } from '../live/createElementEditor.ts';
import { typeText } from '../testing/typeText.ts';
import { findSuggestionMatch, getMentionMark } from './mentionQueries.ts';

/** Mentions stand in brackets. The caret is counted in characters, without them. */
function open(text: string, caret: number) {
  const toNode = (part: string, index: number): JsonNode[] => {
    const marks = index % 2 ? [{ type: 'textMention', attrs: { userId: 'u', originalText: part } } as const] : [];
    return part ? [{ type: 'text', text: part, marks }] : [];
  };
  const extensions = getCommonTiptapExtensions(() => ({ isEditable: true, isEditing: true, saveContent() {} }));
  const editor = createElementEditor(document.createElement('div'), [Document, ...extensions], {
    type: 'doc',
    content: [{ type: 'paragraph', content: text.split(/[[\]]/).flatMap(toNode) }],
  });
  onTestFinished(() => editor.destroy());
  editor.commands.setTextSelection(caret + 1);
  return editor;
}

const show = ({ state }: Editor) =>
  state.doc
    .child(0)
    .children.map((node) => (getMentionMark(node) ? `[${node.text}]` : node.text))
    .join('');

it.each([
  ['@', 1, ''],
  ['hi @an', 6, 'an'],
  ['a@b', 3, undefined],
  ['お願いします＠山', 8, '山'],
  ['@an ', 4, undefined],
  ['@home @bo', 9, 'bo'],
  ['[@Ann]', 4, undefined],
  ['[@Ann] @bo', 8, 'bo'],
])('in %j at %i looks for %j', (text, caret, query) => {
  expect(findSuggestionMatch(open(text, caret).state.selection.$head)?.query).toBe(query);
});

it.each([
  ['Backspace after it', 6, [5, 6, ''], 'a  b'],
  ['Delete before it', 2, [2, 3, ''], 'a  b'],
  ['Backspace after its space', 7, [6, 7, ''], 'a [@Ann]b'],
  ['Backspace inside it', 4, [3, 4, ''], 'a @nn b'],
  ['a letter typed inside it', 4, [4, 4, 'x'], 'a @Axnn b'],
] as const)('a mention meets %s, and is whole again after an undo', (_name, caret, [from, to, typed], result) => {
  const editor = open('a [@Ann] b', caret);
  const { tr } = editor.state;
  editor.view.dispatch(typed ? tr.insertText(typed) : tr.delete(from + 1, to + 1));
  expect(show(editor)).toBe(result);

  editor.commands.undo();
  expect(show(editor)).toBe('a [@Ann] b');
});

it.each([
  [3, { key: 'ArrowRight' }, [7, 7]],
  [7, { key: 'ArrowLeft', shiftKey: true }, [7, 3]],
  [1, { key: 'ArrowRight', altKey: true }, [7, 7]],
  [5, { key: 'ArrowRight' }, [5, 5]],
])('from %i, %j skips the mention to %j unless it starts inside', (caret, key, selected) => {
  const editor = open('a  [@Ann] b', caret);
  editor.view.someProp('handleKeyDown', (handle) => handle(editor.view, new KeyboardEvent('keydown', key)));
  const { anchor, head } = editor.state.selection;
  expect([anchor - 1, head - 1]).toEqual(selected);
});

it.each([
  ['?', 'hi [@Ann]?'],
  ['a', 'hi [@Ann] a'],
  ['a,', 'hi [@Ann] a,'],
  [' a', 'hi [@Ann] a'],
  ['  ', 'hi [@Ann]  '],
])('types %j after a new mention, which an undo takes back alone', (typed, result) => {
  const editor = open('hi ', 3);
  typeText(editor, '@an');
  editor.commands.createMention({ from: 4, to: 7 }, 'Ann', 'u', 'k');
  typeText(editor, typed);
  expect(show(editor)).toBe(result);
  editor.commands.undo();
  expect(show(editor)).toBe('hi @an');
});
