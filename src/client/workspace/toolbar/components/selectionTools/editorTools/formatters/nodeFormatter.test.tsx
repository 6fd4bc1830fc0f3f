import { Editor } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { expect, it } from 'vitest';
import type { TextProps } from '#client/components/documentEditor/elementTextTypes.ts';
import { TextAlign } from '#client/components/documentEditor/extensions/blocks.ts';
import { getCommonTiptapExtensions } from '#client/components/documentEditor/extensions/commonExtensions.ts';
import { createNodeFormatter } from './nodeFormatter.ts';

it('offers alignment only where a text has it', () => {
  const common = [Document, ...getCommonTiptapExtensions(() => ({}) as TextProps)];
  const canCenter = [common, [...common, TextAlign]].map((extensions) =>
    createNodeFormatter(new Editor({ extensions })).toggled('center').isEnabled?.(),
  );
  expect(canCenter).toEqual([false, true]);
});
