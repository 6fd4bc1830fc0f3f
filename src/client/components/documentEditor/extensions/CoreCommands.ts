import { Extension, commands as frameworkCommands, getNodeType } from '@tiptap/core';
import { setBlockType } from '@tiptap/pm/commands';
import type { Transaction } from '@tiptap/pm/state';
import { DEFAULT_TIPTAP_EXTENSION_PRIORITY } from '#common/documentEditor/jsonContent.ts';
import { getTextStarts } from '../commands/blockOperations.ts';
import { getIndentationWidth, getLineIndentations } from '../commands/indentation.ts';
import { clearBlockNodes, unwrapSelectedLists, wrapSelectionInList } from '../commands/listOperations.ts';
import { findClosestList, isListTypeClosestActive } from '../listQueries.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    coreCommands: {
      /** Leaves the selected blocks as plain paragraphs outside every list and quote. */
      clearBlockNodes: () => ReturnType;
    };
  }
}

const OPENING_BRACES = new Set(['{', '[', '(']);

const isListContentSelected = ({ doc, selection }: Transaction) =>
  getTextStarts(doc, selection.from, selection.to).some((start) => findClosestList(doc.resolve(start)));

function insertCodeLine(tr: Transaction) {
  const { $from, empty } = tr.selection;
  const [{ pos, count }] = getLineIndentations(tr);
  const opensBlock = empty && OPENING_BRACES.has($from.nodeBefore?.text?.at(-1) ?? '');
  // Spaces after the caret move to the new line by themselves.
  const kept = Math.min(count, $from.pos - pos);
  tr.insertText(`\n${' '.repeat(kept + (opensBlock ? getIndentationWidth($from.parent) : 0))}`).scrollIntoView();
}

/** Of two commands with one name, that of the lower priority is used: these replace the framework's. */
export const CoreCommands = Extension.create({
  name: 'coreCommands',
  priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY - 1,

  addCommands: () => ({
    clearBlockNodes:
      () =>
      ({ tr, dispatch }) =>
        !dispatch || clearBlockNodes(tr),

    setNode:
      (typeOrName, attributes) =>
      ({ tr, state, dispatch }) => {
        const type = getNodeType(typeOrName, state.schema);
        if (!type.isTextblock) {
          console.warn('setNode only supports text block nodes');
          return false;
        }
        if (!dispatch) return true;

        const { $anchor, $head } = tr.selection;
        const attrs = { ...($anchor.sameParent($head) && $anchor.parent.attrs), ...attributes };
        if (isListContentSelected(tr) || !setBlockType(type, attrs)(state)) clearBlockNodes(tr);
        tr.setBlockType(tr.selection.from, tr.selection.to, type, attrs);
        return true;
      },

    toggleList:
      (typeOrName, _itemType, keepMarks, attributes) =>
      ({ tr, state, dispatch }) => {
        if (keepMarks || attributes)
          throw new Error('keepMarks and attributes params are not implemented for toggleList');
        const type = typeof typeOrName === 'string' ? state.schema.nodes[typeOrName] : typeOrName;
        if (!type || !dispatch) return !!type;
        return isListTypeClosestActive(type.name)({ state: tr })
          ? unwrapSelectedLists(tr)
          : wrapSelectionInList(tr, type);
      },

    newlineInCode:
      () =>
      ({ tr, dispatch }) => {
        const { $anchor, $head } = tr.selection;
        if (!$head.parent.type.spec.code || !$head.sameParent($anchor)) return false;
        if (dispatch) insertCodeLine(tr);
        return true;
      },

    // Taking the focus must not scroll the board.
    focus: (position, options) => frameworkCommands.focus(position, { scrollIntoView: false, ...options }),
  }),
});
