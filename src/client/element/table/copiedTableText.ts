import { readPastedBlock } from '#common/table/tableClipboardUtils.ts';
import { writeTabSeparated } from '#common/table/writeTableTexts.ts';

const LINE_END = '\u2028';
/** Browsers write into what they copy how the page's style sheet has shown it. */
const BLOCKS = `p, div, li, ul, ol, dl, dt, dd, h1, h2, h3, h4, h5, h6, blockquote, pre, section, article, header, footer,
  address, figure, figcaption, [style*='display: block'], [style*='display: flex'], [style*='display: grid']`;

function readLines(cell: Element) {
  for (const node of cell.querySelectorAll('br')) node.after(LINE_END);
  for (const node of cell.querySelectorAll(BLOCKS)) {
    node.before(LINE_END);
    node.after(LINE_END);
  }
  const lines = cell.textContent.replaceAll(/[ \t\r\n]+/g, ' ').split(LINE_END);
  return lines.flatMap((line) => line.trim() || []).join('\n');
}

/**
 * The cells as text, if the markup is a table with no text beside it, as spreadsheet programs write what is copied there.
 * They put a cell of several lines in quotes. Browsers do not, so only the markup tells where such a cell of a web page
 * ends.
 */
export function getCopiedTableText({ html, text }: { html: string; text: string }): string | undefined {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const rows = [...body.querySelectorAll('tr')];
  const hasInnerTable = !!body.querySelector('table table');
  if (!body.querySelector('table')) return undefined;
  for (const node of body.querySelectorAll('table, style, script')) node.remove();
  if (body.textContent.trim()) return undefined;

  const isWhole = hasInnerTable || readPastedBlock(text).length <= rows.length;
  return isWhole ? text : writeTabSeparated(rows.map(({ cells }) => [...cells].map(readLines)));
}
