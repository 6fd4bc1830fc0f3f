import { generateJSON } from '@tiptap/core';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { tidyPastedHtml } from '../../components/documentEditor/live/tidyPastedHtml.ts';
import { getCardTiptapExtensions } from '../../element/card/editor/cardTiptapExtensions.ts';

const getIdleProps = () => ({ isEditable: false, isEditing: false, saveContent() {} });

/** The markup is parsed off the page, and only what a note's own schema knows comes through. */
export function parsePastedHtml(html: string) {
  // The blank before copied words is kept for a text that they go into. A note would begin with a gap.
  const markup = tidyPastedHtml(html, true).replace(/^((?:<[^>]+>|\s)*)&nbsp;(?!&nbsp;)/, '$1');
  const content = generateJSON(markup, getCardTiptapExtensions(getIdleProps));
  return isTiptapContent(content) ? content : undefined;
}
