const BLOCKS = 'p, div, ul, ol, table, blockquote, pre, h1, h2, h3, h4, h5, h6';

/** The level of a list as a word processor writes it: "mso-list:l0 level2 lfo1". The last word names the numbering. */
const WORD_LEVEL = /mso-list:[^;]*level(\d)\s*(\w*)/;
/** The marker that a word processor puts in front of an item in place of a list: "·", "o", "1.", "a)". */
const NUMBERED_MARKER = /^\s*(\w+)[.)]/;

// New elements are made by the parsed page. The window's own would load the pictures of pasted markup at once, and run
// the scripts in their attributes.

/** Makes lists of the paragraphs that only look like one. */
function makeWordLists(body: HTMLElement) {
  const { ownerDocument } = body;
  /** The open lists, the outermost first. */
  let lists: { list: HTMLElement; kind: string }[] = [];
  let last: Element | null = null;

  for (const paragraph of body.querySelectorAll<HTMLElement>('p[style*="mso-list"]')) {
    const [, writtenLevel, numbering] = WORD_LEVEL.exec(paragraph.getAttribute('style') ?? '') ?? [];
    const level = Number(writtenLevel);
    const marker = paragraph.querySelector('[style*="mso-list:Ignore"], [style*="Symbol"], [style*="Wingdings"]');
    if (!level || !marker) continue;
    const number = NUMBERED_MARKER.exec(marker.textContent)?.[1];
    const kind = number ? numbering : 'bullets';
    if (paragraph.previousElementSibling !== last) lists = [];
    lists = lists.slice(0, lists[level - 1]?.kind === kind ? level : level - 1);

    while (lists.length < level) {
      const list = ownerDocument.createElement(number ? 'ol' : 'ul');
      if (Number(number) > 1) list.setAttribute('start', `${number}`);
      const parent = lists.at(-1)?.list;
      if (parent) (parent.lastElementChild ?? parent.appendChild(ownerDocument.createElement('li'))).append(list);
      else paragraph.before(list);
      lists.push({ list, kind });
    }
    marker.remove();
    const item = ownerDocument.createElement('li');
    lists.at(-1)?.list.append(item);
    item.append(paragraph);
    last = lists[0].list;
  }
}

/** A break between two blocks is an empty line of its own, not a broken one, and so is a block without words. */
function makeEmptyLines(body: HTMLElement) {
  const { ownerDocument } = body;
  for (const block of body.querySelectorAll('div, p')) {
    if (block.textContent.trim() || block.querySelector(`${BLOCKS}, li, img`)) continue;
    if (block.tagName === 'P') block.replaceChildren();
    else if (block.querySelector('br')) block.replaceWith(ownerDocument.createElement('p'));
  }
  for (const lineBreak of body.querySelectorAll('br')) {
    const isBetweenBlocks = [lineBreak.previousElementSibling, lineBreak.nextElementSibling].every((sibling) =>
      sibling?.matches(`${BLOCKS}, br`),
    );
    if (isBetweenBlocks && !lineBreak.closest('p, pre, li')) lineBreak.replaceWith(ownerDocument.createElement('p'));
  }
}

/** A page shows no line end beside a block. Below loose words, the editor's framework would make a paragraph of each. */
function removeLineEnds(body: HTMLElement) {
  for (const block of body.querySelectorAll(BLOCKS)) {
    const { previousSibling: before, nextSibling: after } = block;
    if (before instanceof Text) before.data = before.data.replace(/[ \t\n]+$/, '');
    if (after instanceof Text) after.data = after.data.replace(/^[ \t\n]+/, '');
  }
}

/** Some programs write the boxes of a checklist as text, as we do for other programs. */
const WRITTEN_BOX = /^\s*(\[[ x]\]|[☐☑☒])(?:\s+|$)/i;

/** A line with more boxes, such as "☒ Yes ☐ No", gives a choice. */
const BOX_LINE = /^(\[[ x]\]|[☐☑☒])\s[^☐☑☒]*$/i;

/** Word processors write a checklist as lines that begin with a box, without a list around them. */
function makeBoxLists(body: HTMLElement) {
  let list: Element | undefined;
  for (const line of body.querySelectorAll('p')) {
    if (!BOX_LINE.test(line.textContent) || line.closest('li')) continue;
    if (!list || line.previousElementSibling !== list) {
      list = body.ownerDocument.createElement('ul');
      line.before(list);
    }
    const item = body.ownerDocument.createElement('li');
    list.append(item);
    item.append(line);
  }
}

function findFirstText(node: Node): Text | undefined {
  if (node instanceof Text) return node;
  return node.firstChild ? findFirstText(node.firstChild) : undefined;
}

const TICK_BOX = ':scope > input[type="checkbox"], :scope > :is(p, label, div) > input[type="checkbox"]';

/** Other programs draw the boxes of a checklist as form fields, or only name the items' role. */
function makeChecklists(body: HTMLElement) {
  for (const list of body.querySelectorAll('ul')) {
    const items = [...list.children].filter((child) => child instanceof HTMLLIElement);
    const boxes = items.map((item) => item.querySelector<HTMLInputElement>(TICK_BOX));
    const writtenBoxes = items.map((item) => WRITTEN_BOX.exec(findFirstText(item)?.data ?? ''));
    const isChecklist = items.every(
      (item, index) => boxes[index] || writtenBoxes[index] || item.matches('[role="checkbox"]'),
    );
    if (items.length === 0 || !isChecklist) continue;

    list.dataset.type = 'taskList';
    for (const [index, item] of items.entries()) {
      item.dataset.type = 'taskItem';
      const writtenBox = writtenBoxes[index];
      const isTicked = writtenBox ? /[x☑☒]/i.test(writtenBox[0]) : item.ariaChecked === 'true';
      item.dataset.checked = `${boxes[index]?.checked ?? isTicked}`;
      if (writtenBox) findFirstText(item)?.deleteData(0, writtenBox[0].length);
      const label = boxes[index]?.nextSibling;
      if (label instanceof Text) label.data = label.data.trimStart();
      boxes[index]?.remove();
    }
  }
}

function toCellText(cell: HTMLTableCellElement) {
  for (const block of cell.querySelectorAll(`${BLOCKS}, li, br`)) block.replaceWith(...block.childNodes, ' ');
  const text = cell.innerHTML.replace(/\s+/g, ' ').trim();
  return cell.tagName === 'TH' ? `<strong>${text}</strong>` : text;
}

/** Each row becomes a line, with tabs between its cells. Tables that only lay out a page are left alone. */
function makeTableLines(body: HTMLElement) {
  const { ownerDocument } = body;
  for (const table of body.querySelectorAll('table')) {
    const rows = [...table.rows].map(({ cells }) => [...cells]);
    const isData = rows.some((cells) => cells.length > 1) && !table.querySelector('table, h1, h2, h3');
    if (!isData) continue;

    const lines = rows.map((cells) => {
      const line = ownerDocument.createElement('p');
      line.style.whiteSpace = 'pre';
      line.innerHTML = cells.map(toCellText).join('\t');
      return line;
    });
    table.replaceWith(...lines);
  }
}

/** Program editors write each line of code as a block of its own. A single line is left to stand among other words. */
function makeCodeBlocks(body: HTMLElement) {
  const { ownerDocument } = body;
  for (const block of body.querySelectorAll('div')) {
    const { whiteSpace, fontFamily } = block.style;
    if (!whiteSpace.startsWith('pre') || !/mono|courier|menlo|consolas/i.test(fontFamily)) continue;
    const code = ownerDocument.createElement('pre');
    code.append(...block.cloneNode(true).childNodes);
    for (const lineBreak of code.querySelectorAll('br')) lineBreak.replaceWith('\n');
    for (const line of code.querySelectorAll('div')) line.append('\n');
    code.textContent = code.textContent.trimEnd();
    if (code.textContent.includes('\n')) block.replaceWith(code);
  }
  // The line end that closes a code block begins no further line.
  for (const code of body.querySelectorAll('pre')) code.innerHTML = code.innerHTML.replace(/\n((?:<\/[^>]+>)*)$/, '$1');
}

/** An item begins with a paragraph. A heading would else leave an empty one above it. */
function makeItemHeadings(body: HTMLElement) {
  const { ownerDocument } = body;
  for (const heading of body.querySelectorAll('li > :is(h1, h2, h3, h4, h5, h6):first-child')) {
    const [line, words] = ['p', 'strong'].map((tag) => ownerDocument.createElement(tag));
    words.append(...heading.childNodes);
    line.append(words);
    heading.replaceWith(line);
  }
}

/** Our quotes hold lines of text only. One that begins with anything else would leave an empty quote above it. */
function unwrapQuotedBlocks(body: HTMLElement) {
  for (const quote of body.querySelectorAll('blockquote'))
    if (quote.firstElementChild?.matches('ul, ol, pre, table, blockquote')) quote.replaceWith(...quote.childNodes);
}

/** The line under which a page hides a passage. */
function makeSummaryLines(body: HTMLElement) {
  for (const summary of body.querySelectorAll('summary')) {
    const line = body.ownerDocument.createElement('p');
    line.append(...summary.childNodes);
    summary.replaceWith(line);
  }
}

/** White, grey and black are a page's paper. */
function isBright(color: string) {
  const [red, green, blue] = (color.match(/\d+/g) ?? []).map(Number);
  return Math.max(red, green, blue) - Math.min(red, green, blue) > 60;
}

/** Word processors mark words with a background. */
function makeHighlights(body: HTMLElement) {
  for (const words of body.querySelectorAll<HTMLElement>('span[style*="background"]')) {
    const isMarked = words.getAttribute('style')?.includes('mso-highlight') || isBright(words.style.backgroundColor);
    if (!isMarked || words.closest('pre')) continue;
    const mark = body.ownerDocument.createElement('mark');
    mark.append(...words.childNodes);
    words.append(mark);
  }
}

/** Removes what a page draws or asks for between its words, and the line under a link, which every link has. */
function removeDecoration(body: HTMLElement) {
  for (const control of body.querySelectorAll('button, select, textarea, svg')) control.remove();
  for (const part of body.querySelectorAll<HTMLElement>('a [style*="underline"]'))
    part.style.removeProperty('text-decoration');
}

/**
 * Flags are pairs of letters of their own, and a digit in a box is one with a box around it. Without the bounds, a name of
 * thousands of emoji and one letter would hold up the window.
 */
const EMOJI = /^\P{L}{0,12}(?:[\p{Extended_Pictographic}\p{RI}]|\u20e3)\P{L}{0,12}$/u;

/** Mail and chat programs draw an emoji as a picture that has it as its name. */
function makeEmoji(body: HTMLElement) {
  for (const picture of body.querySelectorAll('img')) if (EMOJI.test(picture.alt)) picture.replaceWith(picture.alt);
}

const DIGITS = '0123456789+-−';
const RAISED_DIGITS = { sup: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻', sub: '₀₁₂₃₄₅₆₇₈₉₊₋₋' };

/** No words are raised or lowered here, but digits have characters for it. Else "km²" were "km2", and "1¹/₂" "11/2". */
function makeRaisedDigits(body: HTMLElement) {
  for (const [tag, characters] of Object.entries(RAISED_DIGITS))
    for (const part of body.querySelectorAll(tag))
      if (/^[+\-−]?\d+$/.test(part.textContent))
        part.replaceWith([...part.textContent].map((digit) => characters[DIGITS.indexOf(digit)]).join(''));
}

/**
 * The browser copies a blank beside a link or bold words, or at either end, as one that does not break, in a span. Between
 * words it is a common one again. At the ends, or alone in a line, that would be dropped.
 */
function restoreBlanks(body: HTMLElement) {
  const spans = [...body.querySelectorAll('span:not([class], [style]), .Apple-converted-space')];
  const blanks = spans.filter(({ textContent }) => textContent === '\u00a0');
  for (const blank of new Set([...blanks.slice(0, 1), ...blanks.slice(-1)])) {
    const [before, after] = [0, 1].map(() => body.ownerDocument.createRange());
    before.selectNodeContents(body);
    before.setEndBefore(blank);
    after.selectNodeContents(body);
    after.setStartAfter(blank);
    if ([before, after].some((range) => !String(range).trim())) blank.replaceWith('\u00a0');
  }
  for (const blank of blanks) if (blank.closest(`${BLOCKS}, body`)?.textContent.trim()) blank.replaceWith(' ');
}

/**
 * Firefox copies words alone, with the blanks at their ends, of which the parser would drop the first. On Windows, a page
 * stands around them.
 */
const FIREFOX_BLANKS = /(?<=^|<!--StartFragment-->) (?=[^ <])|(?<=[^ >]) (?=<!--EndFragment-->|$)/g;

/** Puts right what other programs write, so that the text arrives as it looked there. */
export function tidyPastedHtml(html: string, canHoldCode = false, canHoldBoxes = canHoldCode): string {
  const { body } = new DOMParser().parseFromString(html.replace(FIREFOX_BLANKS, '\u00a0'), 'text/html');
  removeDecoration(body);
  makeEmoji(body);
  makeRaisedDigits(body);
  makeWordLists(body);
  makeTableLines(body);
  if (canHoldBoxes) makeBoxLists(body);
  makeChecklists(body);
  makeItemHeadings(body);
  unwrapQuotedBlocks(body);
  makeSummaryLines(body);
  makeHighlights(body);
  if (canHoldCode) makeCodeBlocks(body);
  makeEmptyLines(body);
  removeLineEnds(body);
  restoreBlanks(body);
  return body.innerHTML;
}
