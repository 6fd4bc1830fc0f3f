import { type Command, type Editor, Extension, type Range } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { redoDepth, undoDepth } from '@tiptap/pm/history';
import { DOMParser, type Schema } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { convertMarkdownToTiptapContent } from '#common/documentEditor/conversion/convertMarkdown.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import {
  DEFAULT_TIPTAP_EXTENSION_PRIORITY,
  type JsonContent,
  type JsonNode,
  JsonNodeType,
} from '#common/documentEditor/jsonContent.ts';
import { tidyPastedHtml } from '../live/tidyPastedHtml.ts';
import { renderTextHtml } from '../static/renderTextHtml.ts';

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

type AppUndoOptions = {
  onUndo: () => void;
  onRedo: () => void;
  /** Leaves the keys to the editor's own history as soon as that holds anything. */
  yieldsToEditor?: boolean;
};

export const hasOwnHistory = ({ state }: Editor) => undoDepth(state) + redoDepth(state) > 0;

/** Gives the undo keys to the application, before the editor's own history sees them. */
export const AppUndo = Extension.create<AppUndoOptions>({
  name: 'appUndo',
  priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY + 1,
  addCommands() {
    return { appUndo: () => saveThen(this.options.onUndo), appRedo: () => saveThen(this.options.onRedo) };
  },
  addKeyboardShortcuts() {
    const { editor, options } = this;
    const forEither = (own: 'undo' | 'redo', ofApp: 'appUndo' | 'appRedo') => () => {
      if (!options.yieldsToEditor || !hasOwnHistory(editor)) return editor.commands[ofApp]();
      editor.commands[own]();
      // With Caps Lock on, a redo that is left unhandled would be taken for an undo.
      return true;
    };
    const redo = forEither('redo', 'appRedo');
    return { 'Mod-z': forEither('undo', 'appUndo'), 'Mod-Shift-z': redo, 'Mod-y': redo };
  },
});

const createDocFromParagraph = (paragraph: JsonNode): JsonContent => ({ type: JsonNodeType.doc, content: [paragraph] });

/** A text and how deep it is nested in lists. */
type PastedBlock = { content: JsonContent; depth: number };

/** Cuts the markup at its lists, because the editor of one line knows none. Only blocks that have text count. */
function readBlocks(parent: Element, parser: DOMParser, depth = -1): PastedBlock[] {
  // Whoever reads a pasted to-do knows a finished one by its strike.
  const isTicked = parent.closest('li')?.dataset.checked === 'true';
  const blocks: PastedBlock[] = [];
  // The window's own document would load pasted pictures, and run the scripts in their attributes.
  const [holder, paragraph, loose] = ['div', 'p', isTicked ? 's' : 'span'].map((tag) =>
    parent.ownerDocument.createElement(tag),
  );
  holder.append(paragraph);
  paragraph.append(loose);

  function readLoose() {
    for (const block of parser.parseSlice(holder).content.content) {
      if (!block.isTextblock || block.childCount === 0) continue;
      const content = createDocFromParagraph(structuredClone(block.toJSON()));
      blocks.push({ content, depth: Math.max(depth, 0) });
    }
    loose.replaceChildren();
  }

  for (const child of [...parent.childNodes]) {
    if (!(child instanceof Element && (child.matches('ul, ol, li') || child.querySelector('ul, ol, li')))) {
      loose.append(child);
      continue;
    }
    readLoose();
    blocks.push(...readBlocks(child, parser, child.matches('ul, ol') ? depth + 1 : depth));
  }
  readLoose();
  return blocks;
}

function createJsonContentFromClipboard(clipboard: DataTransfer, schema: Schema): PastedBlock[] {
  const text = clipboard.getData('text/plain');
  const html = clipboard.getData('text/html');
  const markdown = html ? undefined : convertMarkdownToTiptapContent(text);
  if (!html && !markdown) {
    const lines = text.split(/[\r\n]+/).filter((line) => line.trim());
    return lines.map((line) => {
      const depth = line.search(/[^\t]/);
      return { content: convertSimpleStringToTiptapContent(line.slice(depth)), depth };
    });
  }
  const markup = markdown ? renderTextHtml(markdown) : tidyPastedHtml(html, false, true);
  const { body } = new window.DOMParser().parseFromString(markup, 'text/html');
  return readBlocks(body, DOMParser.fromSchema(schema));
}

/** Of several pasted blocks the first goes into this to-do, and each further one becomes a new to-do. */
export const TaskPaste = Extension.create<{
  /** The depths are counted from that of the first block. */
  createMultipleNewTasksWithContent: (contents: JsonContent[], depths: number[]) => void;
  /** Answers what of the first block goes into this to-do. */
  readFirstBlock?: (content: JsonContent) => JsonContent;
}>({
  name: 'taskPaste',
  addProseMirrorPlugins() {
    const { editor, options } = this;
    const takeBlocks = (data: DataTransfer | null, position: number | Range = editor.state.selection) => {
      const [first, ...others] = data ? createJsonContentFromClipboard(data, editor.schema) : [];
      if (!others.length) return false;
      const { content } = options.readFirstBlock?.(first.content) ?? first.content;
      editor.commands.flushPendingUpdate();
      editor.commands.insertContentAt(position, content[0].content ?? []);
      options.createMultipleNewTasksWithContent(
        others.map((block) => block.content),
        others.map(({ depth }) => depth - first.depth),
      );
      return true;
    };
    return [
      new Plugin({
        key: new PluginKey('taskPasteHandler'),
        props: {
          handlePaste: (_view, { clipboardData }) => takeBlocks(clipboardData),
          handleDrop: (view, { dataTransfer, clientX, clientY }) =>
            takeBlocks(dataTransfer, view.posAtCoords({ left: clientX, top: clientY })?.pos),
        },
      }),
    ];
  },
});
