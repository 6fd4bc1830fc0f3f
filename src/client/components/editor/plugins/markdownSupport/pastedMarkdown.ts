import { convertMarkdownToTiptapContent } from '#common/documentEditor/conversion/convertMarkdown.ts';
import { convertTiptapToDraft } from '#common/documentEditor/conversion/convertTiptapToDraft.ts';
import { fromRawContent } from '../../customRichUtils/rawConversion.ts';

/** Answers nothing for a text without markdown, and where the clipboard also has the text as markup. */
export function readPastedMarkdown(text = '', html = '') {
  const markdown = html ? undefined : convertMarkdownToTiptapContent(text);
  return markdown && fromRawContent(convertTiptapToDraft(markdown));
}
