import {
  isTiptapTextBlockNodeType,
  type JsonContent,
  type JsonMark,
  type JsonMarkAttrs,
  type JsonNode,
  type JsonNodeAttrs,
  JsonNodeType,
} from '#common/documentEditor/jsonContent.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import { getPlaceholderAttributes, MARK_MARKUP, type Markup, NODE_MARKUP } from '../textMarkup.ts';
import { toHtml } from './markupHtml.ts';
import { findAutolinks, findSearchMarks, getInlineSize, renderDecoratedText } from './textDecorations.ts';

export type TextHtmlOptions = { placeholder?: string; query?: string };

/** `position` moves on with the walk, counted as the editor counts. */
type Walk = { position: number; searchPattern?: RegExp };
type Piece = { html: string; marks: JsonMark[] };

// The names come from stored content: an object would also answer to names that it inherits, a map does not.
const nodeMarkups = new Map<string, (attrs: JsonNodeAttrs) => Markup>(Object.entries(NODE_MARKUP));
const markMarkups = new Map<string, (attrs: JsonMarkAttrs) => Markup>(Object.entries(MARK_MARKUP));
const MARK_ORDER = [...markMarkups.keys()];

/** The editor ends a block with this wherever its last line would otherwise have no height. */
const TRAILING_BREAK = '<br class="ProseMirror-trailingBreak">';

function wrapInNode({ type, attrs }: JsonNode, html: string) {
  const markup = nodeMarkups.get(type)?.(attrs ?? {});
  return markup ? toHtml(markup, html) : html;
}

function wrapInMark({ type, attrs }: JsonMark, html: string) {
  const markup = markMarkups.get(type)?.(attrs ?? {});
  return markup ? toHtml(markup, html) : html;
}

const sortMarks = (marks: JsonMark[]) =>
  marks.toSorted((a, b) => MARK_ORDER.indexOf(a.type) - MARK_ORDER.indexOf(b.type));

/** Neighbours share the elements of the outer marks that they have in common. */
function joinPieces(pieces: Piece[], depth = 0): string {
  let html = '';
  for (let start = 0, end = 1; start < pieces.length; start = end++) {
    const mark = pieces[start].marks[depth];
    while (mark && end < pieces.length && deepEqual(pieces[end].marks[depth], mark)) end++;
    html += mark ? wrapInMark(mark, joinPieces(pieces.slice(start, end), depth + 1)) : pieces[start].html;
  }
  return html;
}

function renderInlineContent({ type, content: stored }: JsonNode, walk: Walk): string {
  const content = stored ?? [];
  const decorations = [
    ...(walk.searchPattern ? findSearchMarks(content, walk.position, walk.searchPattern) : []),
    ...(type === JsonNodeType.codeBlock ? [] : findAutolinks(content, walk.position)),
  ];
  const pieces = content.map((node) => {
    const html = node.text ? renderDecoratedText(node.text, walk.position, decorations) : wrapInNode(node, '');
    walk.position += getInlineSize(node);
    return { html, marks: sortMarks(node.marks ?? []) };
  });
  const lastText = content.at(-1)?.text;
  return joinPieces(pieces) + (lastText && !lastText.endsWith('\n') ? '' : TRAILING_BREAK);
}

const holdsText = ({ type, content }: JsonNode) => isTiptapTextBlockNodeType(type) || content?.some(({ text }) => text);

function renderBlock(node: JsonNode, walk: Walk): string {
  walk.position++;
  const html = holdsText(node) ? renderInlineContent(node, walk) : renderBlocks(node.content ?? [], walk);
  walk.position++;
  // The text of a kind of block that this version does not know is still shown.
  return wrapInNode(nodeMarkups.has(node.type) || !holdsText(node) ? node : { type: JsonNodeType.paragraph }, html);
}

const renderBlocks = (nodes: JsonNode[], walk: Walk) => nodes.map((node) => renderBlock(node, walk)).join('');

function renderPlaceholder({ type, attrs }: JsonNode, placeholder: string) {
  const [tag, own, ...children] = nodeMarkups.get(type)?.(attrs ?? {}) ?? NODE_MARKUP.paragraph({});
  const added = getPlaceholderAttributes(placeholder);
  const className = own.class ? `${own.class} ${added.class}` : added.class;
  return toHtml([tag, { ...own, ...added, class: className }, ...children], TRAILING_BREAK);
}

/** The same elements and classes as the editor draws for this content. */
export function renderTextHtml({ content }: JsonContent, { placeholder, query }: TextHtmlOptions = {}): string {
  const [first] = content;
  if (placeholder && content.length === 1 && isTiptapTextBlockNodeType(first.type) && !first.content?.length) {
    return renderPlaceholder(first, placeholder);
  }
  const searchPattern = query?.trim() ? getQueryRegex(query, QueryMatchMode.PHRASE, 'gi') : undefined;
  return renderBlocks(content, { position: 0, searchPattern });
}
