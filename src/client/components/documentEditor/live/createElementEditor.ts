import { Editor, type Extensions } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Node, Slice } from '@tiptap/pm/model';
import type { EditorView } from '@tiptap/pm/view';
import { type JsonContent, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { createEditableDocument } from './createEditableDocument.ts';
import { readCaret, takeCaretAsChosen } from './freshCaret.ts';
import { readPastedLines, setPastedListApart } from './pastedText.ts';
import { tidyPastedHtml } from './tidyPastedHtml.ts';

const getLeafText = ({ type, attrs }: Node) => (type.name === JsonNodeType.mention ? `@${attrs.label}` : '\n');

/** One line for each text block, however deep in lists it stands. */
const toPlainText = ({ content }: Slice) => content.textBetween(0, content.size, '\n', getLeafText);

/** Undo takes back what is cut or pasted, without the words that were typed just before. */
function beginUndoStep(view: EditorView) {
  if (!view.editable) return;
  readCaret(view);
  view.dispatch(closeHistory(view.state.tr));
}

/** With Caps Lock on, Shift gives a small letter, which the framework would take for the key without Shift. */
function readAsCapital(event: KeyboardEvent) {
  if (event.shiftKey && (event.ctrlKey || event.metaKey) && /^[a-z]$/.test(event.key))
    Object.defineProperty(event, 'key', { value: event.key.toUpperCase() });
}

/** Makes the node itself the editable element. The editor starts read-only. */
export const createElementEditor = (node: HTMLElement, extensions: Extensions, content: JsonContent) =>
  new Editor({
    element: { mount: node },
    extensions,
    editable: false,
    injectCSS: false,
    // Nobody listens to it, and it repeats every step of every change.
    enableCoreExtensions: { delete: false },
    editorProps: {
      attributes: { 'aria-multiline': 'true', 'aria-label': 'Text' },
      clipboardTextSerializer: toPlainText,
      clipboardTextParser: readPastedLines,
      transformPastedHTML: (html, { state }) => tidyPastedHtml(html, !!state.schema.nodes[JsonNodeType.codeBlock]),
      transformPasted: setPastedListApart,
      handleDOMEvents: {
        keydown(view, event) {
          takeCaretAsChosen(view);
          readAsCapital(event);
        },
        cut: beginUndoStep,
        paste: beginUndoStep,
        // The editor cancels every press that it handles, and a cancelled press cannot start a drag of the element.
        mousedown: (view) => !view.editable,
      },
    },
    // Only now is there a schema to check the content against.
    onBeforeCreate({ editor }) {
      const { origin } = content;
      editor.options.content = { ...createEditableDocument(content, editor.schema).toJSON(), origin };
    },
  });
