import { Editor, type Extensions } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { Fragment, type Node, Slice } from '@tiptap/pm/model';
import { Selection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { isForInputMethod } from '#client/utils/keyboard/keyBindings.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { type JsonContent, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { UndoSteps } from '../extensions/UndoSteps.ts';
import { createEditableDocument } from './createEditableDocument.ts';
import { readCaret, takeCaretAsChosen } from './freshCaret.ts';
import { fitPastedSlice, readPastedLines } from './pastedText.ts';
import { tidyPastedHtml } from './tidyPastedHtml.ts';

const getLeafText = ({ type, attrs }: Node) => (type.name === JsonNodeType.mention ? `@${attrs.label}` : '\n');

/** A line for each line of words, however deep in lists it stands. Only code keeps its empty ones. */
function toPlainText({ content }: Slice) {
  const lines: string[] = [];
  content.nodesBetween(0, content.size, (node) => {
    if (!node.isTextblock) return true;
    const text = node.textBetween(0, node.content.size, null, getLeafText);
    lines.push(...(node.type.spec.code ? [text] : text.split('\n').filter(Boolean)));
    return false;
  });
  return lines.join('\n');
}

/** Some words of a line leave behind what the line is. Else they would begin a heading or a list in an empty one. */
function copyWordsAlone(slice: Slice, { state: { schema, selection } }: EditorView) {
  const { $from, $to } = selection;
  const { parent } = $from;
  const isPart = parent.isTextblock && $from.sameParent($to) && $to.pos - $from.pos < parent.content.size;
  if (!isPart || parent.type.spec.code) return slice;
  const words = parent.content.cut($from.parentOffset, $to.parentOffset);
  return new Slice(Fragment.from(schema.nodes.paragraph.create(null, words)), 1, 1);
}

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

/** The framework ignores such a key only in Safari, for a moment, and if the conversion began in the same text. */
const endsConversion = (event: KeyboardEvent) =>
  isForInputMethod(event) && (event.key === 'Enter' || event.key === 'Escape');

/**
 * A link is opened in a new tab with the command key held. For such a click the framework would mark the whole block,
 * and the next key would replace that.
 */
function placeCaretAtCommandClick(view: EditorView, position: number, event: MouseEvent) {
  if (!hasCommandModifier(event)) return false;
  const { doc, tr } = view.state;
  view.dispatch(tr.setSelection(Selection.near(doc.resolve(position))));
  return true;
}

/** What one press of Enter adds to a document. */
const SIZE_OF_LINE_BREAK = 2;

/** How long a board may take to grow: a crowded one needs some frames. */
const GROWTH_FRAMES = 30;

function isCaretInView(view: EditorView) {
  const { top, bottom } = view.coordsAtPos(view.state.selection.head);
  return top >= 0 && bottom <= window.innerHeight;
}

/** A pasted text can be longer than the board has room for. Only once the board has grown can it scroll to the caret. */
function scrollToCaretLater({ editor, transaction }: { editor: Editor; transaction: Transaction }) {
  const { doc, before, scrolledIntoView } = transaction;
  if (!scrolledIntoView || doc.nodeSize <= before.nodeSize + SIZE_OF_LINE_BREAK) return;

  let framesLeft = GROWTH_FRAMES;
  requestAnimationFrame(function follow() {
    if (editor.isDestroyed || !editor.isFocused) return;
    editor.view.dispatch(editor.state.tr.scrollIntoView());
    if (--framesLeft > 0 && !isCaretInView(editor.view)) requestAnimationFrame(follow);
  });
}

/** Makes the node itself the editable element. The editor starts read-only. */
export const createElementEditor = (node: HTMLElement, extensions: Extensions, content: JsonContent) =>
  new Editor({
    element: { mount: node },
    extensions: [...extensions, UndoSteps],
    editable: false,
    injectCSS: false,
    // The framework's event for deletions repeats every step of every change, and nobody listens to it.
    enableCoreExtensions: { delete: false },
    editorProps: {
      attributes: { 'aria-multiline': 'true', 'aria-label': 'Text' },
      clipboardTextSerializer: toPlainText,
      clipboardTextParser: readPastedLines,
      transformCopied: copyWordsAlone,
      transformPastedHTML: (html, { state }) => tidyPastedHtml(html, !!state.schema.nodes[JsonNodeType.codeBlock]),
      transformPasted: fitPastedSlice,
      handleClick: placeCaretAtCommandClick,
      handleDOMEvents: {
        keydown(view, event) {
          if (endsConversion(event)) return true;
          takeCaretAsChosen(view);
          readAsCapital(event);
          return false;
        },
        cut: beginUndoStep,
        paste: beginUndoStep,
        // The editor cancels every press that it handles, and a cancelled press cannot start a drag of the element.
        mousedown: (view) => !view.editable,
      },
    },
    onTransaction: scrollToCaretLater,
    // The content is checked here, because only now is there a schema to check it against.
    onBeforeCreate({ editor }) {
      const { origin } = content;
      editor.options.content = { ...createEditableDocument(content, editor.schema).toJSON(), origin };
    },
  });
