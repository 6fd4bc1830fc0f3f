import type { Editor, Extensions } from '@tiptap/core';
import { HardBreak } from '@tiptap/extension-hard-break';
import { Text } from '@tiptap/extension-text';
import { Dropcursor } from '@tiptap/extensions/drop-cursor';
import { UndoRedo } from '@tiptap/extensions/undo-redo';
import type { TextProps } from '../elementTextTypes.ts';
import { HideContentDebugger, NextStyleKeeper, Placeholder, TypingBuffer } from './behaviours.ts';
import { Paragraph } from './blocks.ts';
import { CoreCommands } from './CoreCommands.ts';
import { EmptyDelete } from './EmptyDelete.ts';
import { ExternalStoreSynchroniser } from './ExternalStoreSynchroniser.ts';
import { Hyperlink } from './Hyperlink.ts';
import { Bold, CodeMark, Italic, Strike, TextHighlight, TextStyle, Underline } from './marks.ts';
import { OldMention, TextMention } from './mentions.ts';
import { VirtualSelection } from './VirtualSelection.ts';

/** An editor keeps its extensions for life, so they ask for the view's properties when they need them. */
export type GetTextProps = () => TextProps;

/** Handles a key by saving and then, outside the editor's own handling, acting on the element. */
export function saveAndRun(editor: Editor, action: (() => void) | undefined): boolean {
  if (!action) return false;
  editor.commands.flushPendingUpdate();
  setTimeout(action);
  return true;
}

/** What every kind of editor places after its own extensions. At equal priority a later one gets a key first. */
export const getCommonTiptapExtensions = (getProps: GetTextProps): Extensions => [
  Text,
  HardBreak,
  Dropcursor,
  UndoRedo,
  CoreCommands,
  CodeMark,
  Paragraph,
  Strike,
  Bold,
  Italic,
  Underline,
  TextStyle,
  TextHighlight,
  ExternalStoreSynchroniser.configure({
    onDebouncedUpdate: (content, transactionId) => getProps().saveContent(content, transactionId),
  }),
  VirtualSelection,
  TypingBuffer,
  NextStyleKeeper,
  EmptyDelete.configure({ onEmptyDelete: (editor) => saveAndRun(editor, getProps().onEmptyBackspace) }),
  OldMention,
  TextMention,
  Placeholder.configure({ getPlaceholder: () => getProps().placeholder }),
  Hyperlink,
  HideContentDebugger,
];
