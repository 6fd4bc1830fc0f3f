import { type Command, Extension } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { DOMParser, type Schema } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import {
  DEFAULT_TIPTAP_EXTENSION_PRIORITY,
  type JsonContent,
  JsonNodeType,
} from '#common/documentEditor/jsonContent.ts';
import { toJsonContent } from './ExternalStoreSynchroniser.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    appUndo: { appUndo: () => ReturnType; appRedo: () => ReturnType };
  }
}

export const OneLineDocument = Document.extend({ content: JsonNodeType.paragraph });

const saveThen =
  (action: () => void): Command =>
  ({ commands, dispatch }) => {
    if (dispatch) setTimeout(action);
    return commands.flushPendingUpdate();
  };

/** Gives the undo keys to the application, before the editor's own history sees them. */
export const AppUndo = Extension.create<{ onUndo: () => void; onRedo: () => void }>({
  name: 'appUndo',
  priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY + 1,
  addCommands() {
    return { appUndo: () => saveThen(this.options.onUndo), appRedo: () => saveThen(this.options.onRedo) };
  },
  addKeyboardShortcuts: () => ({
    'Mod-z': ({ editor }) => editor.commands.appUndo(),
    'Mod-Shift-z': ({ editor }) => editor.commands.appRedo(),
    'Mod-y': ({ editor }) => editor.commands.appRedo(),
  }),
});

/** One document for each pasted block that has text. */
function splitClipboard(clipboard: DataTransfer, schema: Schema): JsonContent[] {
  const html = clipboard.getData('text/html');
  if (!html) {
    const lines = clipboard.getData('text/plain').split(/[\r\n]+/);
    return lines.filter(Boolean).map((line) => convertSimpleStringToTiptapContent(line));
  }
  const { body } = new window.DOMParser().parseFromString(html, 'text/html');
  return DOMParser.fromSchema(schema)
    .parseSlice(body)
    .content.content.filter((block) => block.isTextblock && block.childCount > 0)
    .map((block) => toJsonContent(schema.topNodeType.create(null, block)));
}

/** Of several pasted blocks the first goes into this to-do, and each further one becomes a new to-do. */
export const TaskPaste = Extension.create<{ createMultipleNewTasksWithContent: (contents: JsonContent[]) => void }>({
  name: 'taskPaste',
  addProseMirrorPlugins() {
    const { editor, options } = this;
    const handlePaste = (_view: unknown, { clipboardData }: ClipboardEvent) => {
      const [first, ...others] = clipboardData ? splitClipboard(clipboardData, editor.schema) : [];
      if (!others.length) return false;
      editor.commands.insertContent(first.content[0].content ?? []);
      options.createMultipleNewTasksWithContent(others);
      return true;
    };
    return [new Plugin({ key: new PluginKey('taskPasteHandler'), props: { handlePaste } })];
  },
});
