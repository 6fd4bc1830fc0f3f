import type { Extensions } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { InlineStyleClearer, KeyboardShortcuts } from '../../../components/documentEditor/extensions/behaviours.ts';
import { Blockquote, Heading, SmallText, TextAlign } from '../../../components/documentEditor/extensions/blocks.ts';
import { CodeBlock } from '../../../components/documentEditor/extensions/CodeBlock.ts';
import {
  type GetTextProps,
  getCommonTiptapExtensions,
  saveAndRun,
} from '../../../components/documentEditor/extensions/commonExtensions.ts';
import {
  BulletList,
  ListItem,
  ListKeymap,
  OrderedList,
  TaskItem,
  TaskList,
} from '../../../components/documentEditor/extensions/lists.ts';
import { TextIndentationHandler } from '../../../components/documentEditor/extensions/TextIndentationHandler.ts';
import { UniqueId } from '../../../components/documentEditor/extensions/UniqueId.ts';

export const getCardTiptapExtensions = (getProps: GetTextProps): Extensions => [
  Document,
  UniqueId,
  Heading,
  BulletList,
  OrderedList,
  Blockquote,
  ListKeymap,
  TextAlign,
  SmallText,
  TaskList,
  CodeBlock,
  TextIndentationHandler,
  InlineStyleClearer,
  ListItem,
  ...getCommonTiptapExtensions(getProps),
  KeyboardShortcuts.configure({
    keyboardShortcuts: { 'Mod-Enter': ({ editor }) => saveAndRun(editor, getProps().onCommandEnter) },
  }),
  TaskItem,
];
