import type { Editor } from '@tiptap/core';
import { afterEach, expect, it, vi } from 'vitest';
import { KEY_CODES } from '#client/utils/keyboard/keyConstants.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { readPastedTask } from '#common/tasks/taskText.ts';
import { createElementEditor } from '../live/createElementEditor.ts';
import { typeText } from '../testing/typeText.ts';
import { getCommonTiptapExtensions } from './commonExtensions.ts';
import { SubmitOnDone } from './SubmitOnDone.ts';
import { AppUndo, OneLineDocument, TaskPaste } from './taskExtensions.ts';

function openOneLine({ yieldsToEditor = false } = {}) {
  const events: string[] = [];
  const record = (name: string) => (content?: unknown) => events.push(`${name} ${getEditorJsonText(content)}`.trim());
  const extensions = [
    OneLineDocument,
    AppUndo.configure({ onUndo: record('undo'), onRedo: record('redo'), yieldsToEditor }),
    TaskPaste.configure({
      createMultipleNewTasksWithContent: (contents, depths) =>
        contents.map((content, index) => {
          const tick = readPastedTask(content).isComplete ? '!' : '';
          return record(`create${tick} ${depths[index]}`)(content);
        }),
    }),
    SubmitOnDone.configure({ onSubmit: record('submit') }),
    ...getCommonTiptapExtensions(() => ({ isEditable: true, isEditing: true, saveContent: record('save') })),
  ];
  vi.useFakeTimers();
  const editor = createElementEditor(document.createElement('div'), extensions, convertSimpleStringToTiptapContent());
  editor.setEditable(true, false);
  return { editor, events };
}

function pressUndoKey(editor: Editor, shiftKey = false) {
  editor.view.dom.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'z', keyCode: KEY_CODES.Z, ctrlKey: true, shiftKey }),
  );
  vi.advanceTimersByTime(0);
}

function paste(editor: Editor, type: string, data: string) {
  const clipboardData = { getData: (asked: string) => (asked === type ? data : '') };
  editor.view.dom.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
}

afterEach(() => vi.useRealTimers());

it('saves the typing before the application undoes, and undoes nothing itself', () => {
  const { editor, events } = openOneLine();
  typeText(editor, 'a');
  pressUndoKey(editor);
  expect([editor.getText(), events]).toEqual(['a', ['save a', 'undo']]);
});

it('saves the typing, a paste and a deletion apart, so that each is undone alone', () => {
  const { editor, events } = openOneLine();
  typeText(editor, 'a');
  paste(editor, 'text/plain', 'b');
  typeText(editor, 'c');
  editor.chain().selectAll().deleteSelection().run();
  pressUndoKey(editor);
  expect(events).toEqual(['save a', 'save ab', 'save abc', 'save', 'undo']);
});

it('undoes its own typing where it may, and leaves the application alone from then on', () => {
  const { editor, events } = openOneLine({ yieldsToEditor: true });
  pressUndoKey(editor);
  expect(events).toEqual(['undo']);

  typeText(editor, 'a');
  const pressAndRead = (isRedo: boolean) => {
    pressUndoKey(editor, isRedo);
    return editor.getText();
  };
  expect([true, false, false, true, true].map(pressAndRead)).toEqual(['a', '', '', 'a', 'a']);
  expect(events).toEqual(['undo']);
});

it.each([
  ['text/plain', 'a\r\nb\n\nc\n'],
  ['text/plain', '- a\n- [ ] b\n- c'],
  ['text/html', '<table><tr><td>a</td></tr></table><ul><li><input type="checkbox"> b</li></ul><p>c</p>'],
  ['text/html', '<p>a</p><ul><li>b</li><li><b>c</b></li></ul>'],
])('spreads pasted %s over several to-dos', (type, data) => {
  const { editor, events } = openOneLine();
  paste(editor, type, data);
  expect([editor.getText(), events]).toEqual(['a', ['create 0 b', 'create 0 c']]);
});

it('spreads dropped lines over several to-dos, from where they are dropped', () => {
  const { editor, events } = openOneLine();
  typeText(editor, 'Dig');
  vi.spyOn(editor.view, 'posAtCoords').mockReturnValue({ pos: 1, inside: 0, affinity: 0 });
  const dataTransfer = { getData: (type: string) => (type === 'text/plain' ? 'a\nb' : '') };
  editor.view.dom.dispatchEvent(Object.assign(new Event('drop'), { dataTransfer }));
  expect([editor.getText(), events]).toEqual(['aDig', ['save Dig', 'create 0 b']]);
});

it.each([
  ['text/plain', '- [ ] a\n- [x] b\n  - [ ] c'],
  ['text/plain', '[ ] a\n☒ b\n  ☐ c'],
  [
    'text/html',
    '<ul><li><input type="checkbox">a</li><li><input type="checkbox" checked>b<ul><li>c</li></ul></li></ul>',
  ],
])('takes a ticked item of %s for finished, and not what is nested in it', (type, data) => {
  const { editor, events } = openOneLine();
  paste(editor, type, data);
  expect(events).toEqual(['create! 0 b', 'create 1 c']);
});

it.each([
  ['text/plain', '- a\n  - b\n    - c\n- d'],
  ['text/plain', 'a\n\tb\n\t\n\t\tc\nd'],
  ['text/html', '<b><ul><li><p>a</p></li><ul><li>b<ol><li><p>c</p></li></ol></li></ul><li>d</li></ul></b>'],
])('keeps the levels of a list that is pasted as %s', (type, data) => {
  const { editor, events } = openOneLine();
  paste(editor, type, data);
  expect([editor.getText(), events]).toEqual(['a', ['create 1 b', 'create 2 c', 'create 0 d']]);
});

it('submits only when there is something to submit', () => {
  const { editor, events } = openOneLine();
  editor.commands.submitOnDone();
  typeText(editor, ' ');
  editor.commands.submitOnDone();
  typeText(editor, 'a');
  editor.commands.submitOnDone();
  expect(events).toEqual(['submit  a']);
});
