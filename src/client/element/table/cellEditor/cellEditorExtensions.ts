import { type Editor, Extension, type Extensions } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { HardBreak } from '@tiptap/extension-hard-break';
import { Text } from '@tiptap/extension-text';
import { UndoRedo } from '@tiptap/extensions';
import type { Node } from '@tiptap/pm/model';
import { Plugin, Selection } from '@tiptap/pm/state';
import { Decoration, DecorationSet, type EditorView } from '@tiptap/pm/view';
import { HideContentDebugger, TypingBuffer } from '#client/components/documentEditor/extensions/behaviours.ts';
import { Paragraph } from '#client/components/documentEditor/extensions/blocks.ts';
import { Hyperlink, pasteLink } from '#client/components/documentEditor/extensions/Hyperlink.ts';
import {
  Bold,
  CodeMark,
  Italic,
  Strike,
  TextHighlight,
  TextStyle,
  Underline,
} from '#client/components/documentEditor/extensions/marks.ts';
import { isAddress } from '#client/components/documentEditor/linkUrls.ts';
import { getCellReferences } from '#common/table/formula/formulaReferences.ts';
import { isFormula } from '#common/table/tableCellDataPropertyUtils.ts';
import type { CellCoords } from '#common/table/tableTypes.ts';

// A cell is one paragraph, so a position in the editor is an offset into its text plus one.

export const getCellText = (doc: Node) => doc.textBetween(0, doc.content.size, '', '\n');

/** Gives the new text the marks of the old, and puts the caret behind it. A line feed becomes a line break. */
export function replaceCellText({ state, view }: Editor, start: number, end: number, text: string) {
  const { tr, schema, storedMarks } = state;
  const marks = storedMarks ?? tr.doc.resolve(start + 1).marks();
  const nodes = text
    .split(/\r\n?|\n/)
    .flatMap((line, index) => [index ? [schema.nodes.hardBreak.create()] : [], line ? [schema.text(line, marks)] : []]);
  tr.replaceWith(start + 1, end + 1, nodes.flat());
  view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(tr.mapping.map(end + 1)), -1)));
}

const REFERENCE_COLOR_COUNT = 5;

export const getReferenceClass = (area: number) => `formula-reference-${area % REFERENCE_COLOR_COUNT}`;

export type CellEditorHandlers = {
  getTableSize: () => CellCoords;
  /** Whether the text is stored as a number or a date, which holds no link. */
  isAmount: (text: string) => boolean;
  /** Answers whether it has dealt with the key. */
  onKeyDown: (event: KeyboardEvent) => boolean;
  onSave: () => void;
};

function colorReferences(doc: Node, size: CellCoords) {
  const text = getCellText(doc);
  const references = isFormula(text) ? getCellReferences(text, size) : [];
  const decorations = references.map(({ start, end, area }) =>
    Decoration.inline(start + 1, end + 1, { class: getReferenceClass(area) }),
  );
  return DecorationSet.create(doc, decorations);
}

const createCellBehaviour = (getHandlers: () => CellEditorHandlers) =>
  Extension.create({
    name: 'tableCell',
    priority: 2000,

    // Whoever is about to work on stored text asks the active editor for this.
    addCommands: () => ({
      flushPendingUpdate:
        () =>
        ({ tr, dispatch }) => {
          tr.setMeta('preventDispatch', true);
          if (dispatch) getHandlers().onSave();
          return true;
        },
    }),

    addProseMirrorPlugins() {
      const { editor } = this;
      /** An address that is pasted over words becomes their link. Formulas, numbers and other addresses give way to it. */
      function handlePaste({ state: { doc, selection } }: EditorView, { clipboardData }: ClipboardEvent) {
        const { from, to } = selection;
        const text = getCellText(doc);
        const isReplaced = isFormula(text) || getHandlers().isAmount(text) || isAddress(doc.textBetween(from, to));
        if (!isReplaced && pasteLink(editor, clipboardData)) return true;
        replaceCellText(editor, from - 1, to - 1, clipboardData?.getData('text/plain') ?? '');
        return true;
      }
      /** Keeps the typing rules away from a formula, in which "*2*" is no bold text. */
      function typeIntoFormula({ state }: EditorView, from: number, to: number, text: string) {
        if (!isFormula(getCellText(state.doc))) return false;
        replaceCellText(editor, from - 1, to - 1, text);
        return true;
      }
      return [
        new Plugin({
          props: {
            decorations: ({ doc }) => colorReferences(doc, getHandlers().getTableSize()),
            handleKeyDown: (_view, event) => getHandlers().onKeyDown(event),
            handleTextInput: typeIntoFormula,
            handlePaste,
          },
        }),
      ];
    },
  });

export const getCellEditorExtensions = (getHandlers: () => CellEditorHandlers): Extensions => [
  Document.extend({ content: 'paragraph' }),
  Paragraph,
  Text,
  HardBreak,
  UndoRedo,
  CodeMark,
  Strike,
  Bold,
  Italic,
  Underline,
  TextStyle,
  TextHighlight,
  Hyperlink,
  HideContentDebugger,
  TypingBuffer,
  createCellBehaviour(getHandlers),
];
