import { type Command, type Editor, Extension } from '@tiptap/core';
import { Selection } from '@tiptap/pm/state';
import { isTiptapEditorEmpty } from '#common/documentEditor/documentUtils.ts';
import { JsonNodeType, LIST_CONTAINER_TYPES } from '#common/documentEditor/jsonContent.ts';

const MODIFIERS = ['', 'Shift-', 'Alt-', 'Control-', 'Cmd-'];

/** The end of a quote's last paragraph, the end of the quote, and the start of the paragraph after it. */
const QUOTE_BOUNDARY_SIZE = 3;

/** Backspace at the very start of a block takes away what kind of block it is, before it joins anything. */
const removeNodeTypeIfStartOfLine: Command = ({ tr, commands }) => {
  const { empty, $from, from } = tr.selection;
  if (!empty || $from.parentOffset > 0 || $from.depth === 0) return false;
  const topType = $from.node(1).type.name;

  if (topType === JsonNodeType.paragraph) {
    const followsQuote = tr.doc.resolve($from.before()).nodeBefore?.type.name === JsonNodeType.blockquote;
    if (followsQuote) tr.delete(from - QUOTE_BOUNDARY_SIZE, from);
    return followsQuote;
  }
  if (topType === JsonNodeType.blockquote) return commands.lift(JsonNodeType.blockquote);
  if (!LIST_CONTAINER_TYPES.has(topType)) return commands.setParagraph();

  const item = $from.node(-1);
  const isLastItem = $from.indexAfter(-2) === $from.node(-2).childCount;
  const hasNestedList = item.children.some(({ type }) => LIST_CONTAINER_TYPES.has(type.name));
  return isLastItem && !hasNestedList && commands.liftListItem(item.type);
};

/** At the very end of the text Delete does nothing: the browser would take away an empty last line. */
const hasNothingToDelete = ({ state: { doc, selection } }: Editor) =>
  selection.empty && selection.eq(Selection.atEnd(doc));

export const EmptyDelete = Extension.create<{ onEmptyDelete: (editor: Editor) => boolean }>({
  name: 'emptyDelete',
  addOptions: () => ({ onEmptyDelete: () => false }),

  addKeyboardShortcuts() {
    const checkIfEmptyDelete = () => isTiptapEditorEmpty(this.editor) && this.options.onEmptyDelete(this.editor);
    const handleBackspace = () => this.editor.commands.command(removeNodeTypeIfStartOfLine) || checkIfEmptyDelete();
    return Object.fromEntries(
      MODIFIERS.flatMap((modifier) => [
        [`${modifier}Backspace`, handleBackspace],
        [`${modifier}Delete`, () => checkIfEmptyDelete() || hasNothingToDelete(this.editor)],
      ]),
    );
  },
});
