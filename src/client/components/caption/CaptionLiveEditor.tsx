import type { Extensions } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import type { LiveTextProps } from '../documentEditor/elementTextTypes.ts';
import { InlineStyleClearer } from '../documentEditor/extensions/behaviours.ts';
import { TextAlign } from '../documentEditor/extensions/blocks.ts';
import { type GetTextProps, getCommonTiptapExtensions } from '../documentEditor/extensions/commonExtensions.ts';
import { LiveText } from '../documentEditor/live/LiveText.tsx';

const getCaptionExtensions = (getProps: GetTextProps): Extensions => [
  Document,
  TextAlign,
  InlineStyleClearer,
  ...getCommonTiptapExtensions(getProps),
];

export const CaptionLiveEditor = (props: LiveTextProps) => <LiveText {...props} getExtensions={getCaptionExtensions} />;
