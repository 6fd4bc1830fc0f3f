import { type Command, Extension } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { DOMParser, type Schema } from '@tiptap/pm/model';
import { Plugin, PluginKey, TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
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

function readCaret(view: EditorView) {
  const { anchorNode, anchorOffset = 0, focusNode, focusOffset = 0 } = window.getSelection() ?? {};
  if (view.composing || !anchorNode || !focusNode || !view.dom.contains(anchorNode) || !view.dom.contains(focusNode))
    return;

  const { doc, selection, tr } = view.state;
  const resolve = (node: Node, offset: number) => doc.resolve(Math.min(view.posAtDOM(node, offset), doc.content.size));
  const shown = TextSelection.between(resolve(anchorNode, anchorOffset), resolve(focusNode, focusOffset));
  if (selection instanceof TextSelection && !shown.eq(selection)) view.dispatch(tr.setSelection(shown));
}

const CARET_KEYS = /^(Arrow|Home|End)/;

/** In milliseconds after the focus, when the framework puts the caret back where it last knew it. */
const FOCUS_CHECK_DELAY = 20;

function createFreshCaretPlugin() {
  let isMovedByKey = false;
  const catchUp = (view: EditorView) => {
    if (isMovedByKey && !view.isDestroyed) readCaret(view);
  };

  return new Plugin({
    props: {
      handleDOMEvents: {
        keydown(view, { key }) {
          catchUp(view);
          isMovedByKey = CARET_KEYS.test(key);
        },
        focus: (view) => void setTimeout(() => catchUp(view), FOCUS_CHECK_DELAY),
      },
    },
    view(view) {
      const listener = () => catchUp(view);
      // On the way down, and so before the framework hears of it.
      window.addEventListener('selectionchange', listener, true);
      return { destroy: () => window.removeEventListener('selectionchange', listener, true) };
    },
  });
}

/**
 * The framework learns late of a caret that a key has moved, and soon after the focus takes such a move for the
 * browser's and reverts it. Where the focus changes with every line, and keys act at the edges of a text, neither will do.
 */
export const FreshCaret = Extension.create({
  name: 'freshCaret',
  addProseMirrorPlugins: () => [createFreshCaretPlugin()],
});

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
    const lines = text.split(/[\r\n]+/).filter(Boolean);
    return lines.map((line) => ({ content: convertSimpleStringToTiptapContent(line), depth: 0 }));
  }
  const markup = markdown ? renderTextHtml(markdown) : tidyPastedHtml(html);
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
    const handlePaste = (_view: unknown, { clipboardData }: ClipboardEvent) => {
      const [first, ...others] = clipboardData ? createJsonContentFromClipboard(clipboardData, editor.schema) : [];
      if (!others.length) return false;
      const { content } = options.readFirstBlock?.(first.content) ?? first.content;
      editor.commands.insertContent(content[0].content ?? []);
      options.createMultipleNewTasksWithContent(
        others.map((block) => block.content),
        others.map(({ depth }) => depth - first.depth),
      );
      return true;
    };
    return [new Plugin({ key: new PluginKey('taskPasteHandler'), props: { handlePaste } })];
  },
});
