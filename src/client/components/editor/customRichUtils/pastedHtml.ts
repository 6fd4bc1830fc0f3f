import { ContentState, convertFromHTML, type DraftBlockRenderMap, type EditorState } from 'draft-js';
import { insertContent } from './text.ts';

function parseWithoutPictures(html: string) {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const picture of body.querySelectorAll('img')) picture.remove();
  return body;
}

/** Leaves pictures out: the framework's own reading would write a camera emoji for each. */
export const readHtmlBlocks = (html: string, blockRenderMap?: DraftBlockRenderMap) =>
  convertFromHTML(html, parseWithoutPictures, blockRenderMap)?.contentBlocks ?? [];

/** Answers nothing for markup without pictures, which the framework pastes well. */
export function pasteWithoutPictures(editorState: EditorState, html: string, blockRenderMap: DraftBlockRenderMap) {
  if (!/<img\b/i.test(html)) return undefined;
  const blocks = readHtmlBlocks(html, blockRenderMap);
  if (!blocks.some((block) => block.getLength() > 0)) return editorState;

  return insertContent(editorState, ContentState.createFromBlockArray(blocks));
}
