import { type Editor, Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import { noop } from 'es-toolkit';
import { toJsonContent } from '#client/components/documentEditor/extensions/ExternalStoreSynchroniser.ts';
import { DEFAULT_TIPTAP_EXTENSION_PRIORITY } from '#common/documentEditor/jsonContent.ts';
import { preloadTaskEditing } from '../../taskList/loadableTaskViews.ts';
import { ALL_UNIVERSAL_CARD_CONVERSIONS, type ConversionKind, findConversion, TASK_ONLY } from './universalCardText.ts';

/** Converts a note by its stored text, and answers whether the note is being converted. */
type Convert = (kinds: readonly ConversionKind[]) => boolean;

function attempt(editor: Editor, convert: Convert, kinds: readonly ConversionKind[]) {
  const { doc } = editor.state;
  const kind = doc.childCount === 1 && findConversion(toJsonContent(doc))?.kind;
  if (!kind || !kinds.includes(kind)) return false;
  editor.commands.flushPendingUpdate();
  return convert(kinds);
}

export const UniversalCard = Extension.create<{ convert: Convert }>({
  name: 'universalCard',
  priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY + 10,

  addKeyboardShortcuts() {
    return { Enter: ({ editor }) => attempt(editor, this.options.convert, ALL_UNIVERSAL_CARD_CONVERSIONS) };
  },

  addProseMirrorPlugins() {
    const handleTextInput = (_view: unknown, from: number, _to: number, text: string) => {
      if (text === '[' && from === 1) preloadTaskEditing();
      // Were the names of the colours still loading at the Return, what is typed after it would join the colour.
      if (text === '#') import('../../colorSwatch/colorSwatchNaming.ts').catch(noop);
      const isAtEnd = from === this.editor.state.doc.content.size - 1;
      return text === ' ' && isAtEnd && attempt(this.editor, this.options.convert, TASK_ONLY);
    };
    return [new Plugin({ props: { handleTextInput } })];
  },
});
