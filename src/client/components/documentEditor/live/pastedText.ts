import { type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { JsonNodeType } from '#common/documentEditor/jsonContent.ts';

const BLOCKS = 'p, div, ul, ol, table, blockquote, pre, h1, h2, h3, h4, h5, h6';

/** As a word processor writes it: "mso-list:l0 level2 lfo1". */
const WORD_LEVEL = /mso-list:[^;]*level(\d)/;
/** What it puts in front of an item in place of a list: "·", "o", "1.", "a)". */
const NUMBERED_MARKER = /^\s*\w+[.)]/;

/** Makes lists of the paragraphs that only look like one. */
function makeWordLists(body: HTMLElement) {
  /** The open lists, the outermost first. */
  let lists: HTMLElement[] = [];
  let last: Element | null = null;

  for (const paragraph of body.querySelectorAll<HTMLElement>('p[style*="mso-list"]')) {
    const level = Number(WORD_LEVEL.exec(paragraph.getAttribute('style') ?? '')?.[1]);
    const marker = paragraph.querySelector('[style*="mso-list:Ignore"], [style*="Symbol"], [style*="Wingdings"]');
    if (!level || !marker) continue;
    if (paragraph.previousElementSibling !== last) lists = [];
    lists = lists.slice(0, level);

    while (lists.length < level) {
      const list = document.createElement(NUMBERED_MARKER.test(marker.textContent) ? 'ol' : 'ul');
      const parent = lists.at(-1);
      if (parent) (parent.lastElementChild ?? parent.appendChild(document.createElement('li'))).append(list);
      else paragraph.before(list);
      lists.push(list);
    }
    marker.remove();
    const item = document.createElement('li');
    lists.at(-1)?.append(item);
    item.append(paragraph);
    last = lists[0];
  }
}

/** A break between two blocks is an empty line of its own, not a broken one. */
function makeEmptyLines(body: HTMLElement) {
  for (const lineBreak of body.querySelectorAll('br')) {
    const isBetweenBlocks = [lineBreak.previousElementSibling, lineBreak.nextElementSibling].every((sibling) =>
      sibling?.matches(`${BLOCKS}, br`),
    );
    if (isBetweenBlocks && !lineBreak.closest('p, pre, li')) lineBreak.replaceWith(document.createElement('p'));
  }
}

/** Puts right what other programs write, so that the text arrives as it looked there. */
export function tidyPastedHtml(html: string): string {
  if (!/<br|mso-list/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  makeWordLists(body);
  makeEmptyLines(body);
  return body.innerHTML;
}

/** One paragraph for each line, the empty ones included. */
export function readPastedLines(text: string, context: ResolvedPos): Slice {
  const { schema } = context.doc.type;
  const lines = text.replace(/\r\n?/g, '\n').split('\n');
  const paragraphs: Node[] = lines.map((line) =>
    schema.nodes[JsonNodeType.paragraph].create(null, line ? schema.text(line, context.marks()) : null),
  );
  return Slice.maxOpen(schema.topNodeType.create(null, paragraphs).content);
}
