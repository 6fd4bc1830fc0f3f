import { generateJSON } from '@tiptap/core';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { tidyPastedHtml } from '../../components/documentEditor/live/tidyPastedHtml.ts';
import { getCardTiptapExtensions } from '../../element/card/editor/cardTiptapExtensions.ts';

const getIdleProps = () => ({ isEditable: false, isEditing: false, saveContent() {} });

/** The markup is parsed off the page, and only what a note's own schema knows comes through. */
export function parsePastedHtml(html: string) {
  const content = generateJSON(tidyPastedHtml(html, true), getCardTiptapExtensions(getIdleProps));
  return isTiptapContent(content) ? content : undefined;
}
