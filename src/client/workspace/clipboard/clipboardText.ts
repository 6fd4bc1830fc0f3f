import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ClipboardElement } from './clipboardActions.ts';
import { type GetChildren, getContents } from './clipboardHtml.ts';

const getOwnText = ({ content: { textContent, title, url } = {} }: ClipboardElement) =>
  getEditorJsonText(textContent) || url || title;

const getTextWithContents = (element: ClipboardElement, getChildren: GetChildren): string =>
  [getOwnText(element), ...getContents(element, getChildren).map((child) => getTextWithContents(child, getChildren))]
    .filter(Boolean)
    .join('\n');

/** For programs and fields that take no markup. */
export const renderClipboardText = (elements: readonly ClipboardElement[], getChildren: GetChildren) =>
  elements
    .map((element) => getTextWithContents(element, getChildren))
    .filter(Boolean)
    .join('\n\n');
