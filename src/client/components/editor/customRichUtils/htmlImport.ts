import { ContentState, convertFromHTML } from 'draft-js';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { rawFromText } from '#common/utils/editor/rawUtils.ts';
import { toRawContent } from './rawConversion.ts';

type HtmlParser = Parameters<typeof convertFromHTML>[1];

function importHtml(html: string, parse?: HtmlParser): RawContent {
  const { contentBlocks, entityMap } = convertFromHTML(html, parse) ?? {};
  return toRawContent(ContentState.createFromBlockArray(contentBlocks ?? [], entityMap));
}

export const rawFromHtml = <Value>(value: Value) => (typeof value === 'string' ? importHtml(value) : value);

export const rawFromPaste = (html: string | undefined, text: string | undefined) =>
  rawFromHtml(html || undefined) ?? rawFromText(text);

/** The new element is the parsed page's: the window's own would load pictures, and run scripts in their attributes. */
function rename(element: Element, tag: string) {
  const renamed = element.ownerDocument.createElement(tag);
  renamed.append(...element.childNodes);
  element.replaceWith(renamed);
  return renamed;
}

/** An imported page has one kind of heading. Lower ones become bold paragraphs. */
function parseFoldingHeadings(html: string) {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const heading of body.querySelectorAll('h1')) rename(heading, 'h2');
  for (const heading of body.querySelectorAll('h3, h4, h5, h6')) {
    const paragraph = body.ownerDocument.createElement('p');
    heading.replaceWith(paragraph);
    paragraph.append(heading);
    rename(heading, 'strong');
  }
  return body;
}

export const convertHtmlToDraft = (html: string) => importHtml(html, parseFoldingHeadings);
