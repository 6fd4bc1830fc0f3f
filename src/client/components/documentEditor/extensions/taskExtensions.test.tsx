import { afterEach, expect, it, vi } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { createElementEditor } from '../live/createElementEditor.ts';
import { typeText } from './behaviours.ts';
import { getCommonTiptapExtensions } from './commonExtensions.ts';
import { SubmitOnDone } from './SubmitOnDone.ts';
import { AppUndo, OneLineDocument, TaskPaste } from './taskExtensions.ts';

function openOneLine() {
  const events: string[] = [];
  const record = (name: string) => (content?: unknown) => events.push(`${name} ${getEditorJsonText(content)}`.trim());
  const extensions = [
    OneLineDocument,
    AppUndo.configure({ onUndo: record('undo'), onRedo: record('redo') }),
    TaskPaste.configure({ createMultipleNewTasksWithContent: (contents) => contents.map(record('create')) }),
    SubmitOnDone.configure({ onSubmit: record('submit') }),
    ...getCommonTiptapExtensions(() => ({ isEditable: true, isEditing: true, saveContent: record('save') })),
  ];
  vi.useFakeTimers();
  const editor = createElementEditor(document.createElement('div'), extensions, convertSimpleStringToTiptapContent());
  editor.setEditable(true, false);
  return { editor, events };
}

afterEach(() => vi.useRealTimers());

it('saves the typing before the application undoes, and undoes nothing itself', () => {
  const { editor, events } = openOneLine();
  typeText(editor, 'a');
  editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { key: 'z', ctrlKey: true }));
  vi.advanceTimersByTime(0);
  expect([editor.getText(), events]).toEqual(['a', ['save a', 'undo']]);
});

it.each([
  ['text/plain', 'a\r\nb\n\nc\n'],
  ['text/plain', '- a\n- [x] b\n- c'],
  ['text/html', '<table><tr><td>a</td></tr></table><ul><li><input type="checkbox"> b</li></ul><p>c</p>'],
  ['text/html', '<p>a</p><ul><li>b</li><li><b>c</b></li></ul>'],
])('spreads pasted %s over several to-dos', (type, data) => {
  const { editor, events } = openOneLine();
  const clipboardData = { getData: (asked: string) => (asked === type ? data : '') };
  editor.view.dom.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
  expect([editor.getText(), events]).toEqual(['a', ['create b', 'create c']]);
});

it('submits only when there is something to submit', () => {
  const { editor, events } = openOneLine();
  editor.commands.submitOnDone();
  typeText(editor, 'a');
  editor.commands.submitOnDone();
  expect(events).toEqual(['submit a']);
});
