import { InputRule, textblockTypeInputRule } from '@tiptap/core';
import { CodeBlock as BaseCodeBlock } from '@tiptap/extension-code-block';
import type { Selection } from '@tiptap/pm/state';
import { mergeCodeBlocks } from '../commands/blockOperations.ts';
import {
  countIndentationBeforeCaret,
  countSpacesToPreviousStop,
  getIndentationWidth,
} from '../commands/indentation.ts';
import { renderNode } from './drawnFromMarkup.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    codeIndentation: {
      /** Goes back to the previous indentation stop and types the character there. */
      removeSingleIndent: (character?: string) => ReturnType;
    };
  }
}

const coversPartOfOneBlock = ({ $from, $to, empty }: Selection) =>
  !empty &&
  $from.parent.isTextblock &&
  $from.sameParent($to) &&
  ($from.parentOffset > 0 || $to.parentOffset < $to.parent.content.size);

const FENCE_LENGTH = 3;

export const CodeBlock = BaseCodeBlock.extend({
  marks: 'textStyle highlight bold italic underline strike link',
  renderHTML: renderNode,

  addCommands() {
    return {
      setCodeBlock:
        (attributes) =>
        ({ commands, tr, dispatch }) =>
          commands.setNode(this.name, attributes) && (!dispatch || mergeCodeBlocks(tr)),

      toggleCodeBlock:
        (attributes) =>
        ({ editor, commands, tr }) => {
          // A code block admits no inline code.
          if (editor.isActive(this.name)) return commands.setParagraph();
          return coversPartOfOneBlock(tr.selection) ? commands.toggleCode() : commands.setCodeBlock(attributes);
        },

      removeSingleIndent:
        (character = '') =>
        ({ tr, dispatch }) => {
          const { empty, from, $from } = tr.selection;
          const indentation = empty ? countIndentationBeforeCaret(tr.selection) : 0;
          if (!indentation) return false;
          const count = countSpacesToPreviousStop(indentation, getIndentationWidth($from.parent));
          if (dispatch) tr.insertText(character, from - count, from);
          return true;
        },
    };
  },

  addInputRules() {
    const { type } = this;
    return [
      textblockTypeInputRule({
        find: /^(?:```|~~~)([\w+#-]*)\n$/,
        type,
        getAttributes: ([, language]) => ({ language: language || null }),
      }),
      // A space ends the fence too. The word between them is then the first of the code.
      new InputRule({
        find: /^(?:```|~~~)([^`~\s]*) $/,
        handler({ state: { tr, doc }, range: { from, to }, match: [, word] }) {
          const $from = doc.resolve(from);
          if (!$from.node(-1).canReplaceWith($from.index(-1), $from.indexAfter(-1), type)) return null;
          tr.delete(from, word ? from + FENCE_LENGTH : to).setBlockType(from, from, type);
        },
      }),
    ];
  },

  addKeyboardShortcuts() {
    const toggle = () => this.editor.commands.toggleCodeBlock();
    const unindent = (character: string) => () => this.editor.commands.removeSingleIndent(character);
    return {
      ...this.parent?.(),
      // Together with Shift this key changes the size of everything on the board, also from within a text.
      'Mod-.': toggle,
      Backspace: unindent(''),
      '}': unindent('}'),
      ']': unindent(']'),
      ')': unindent(')'),
    };
  },
});
