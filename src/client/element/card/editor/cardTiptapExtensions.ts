import type { Extensions } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { InlineStyleClearer, KeyboardShortcuts } from '#client/components/documentEditor/extensions/behaviours.ts';
import { Blockquote, Heading, SmallText, TextAlign } from '#client/components/documentEditor/extensions/blocks.ts';
import { CodeBlock } from '#client/components/documentEditor/extensions/CodeBlock.ts';
import {
  type GetTextProps,
  getCommonTiptapExtensions,
  saveAndRun,
} from '#client/components/documentEditor/extensions/commonExtensions.ts';
import {
  BulletList,
  ListItem,
  ListKeymap,
  OrderedList,
  TaskItem,
  TaskList,
} from '#client/components/documentEditor/extensions/lists.ts';
import { TextIndentationHandler } from '#client/components/documentEditor/extensions/TextIndentationHandler.ts';
import { UniqueId } from '#client/components/documentEditor/extensions/UniqueId.ts';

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
