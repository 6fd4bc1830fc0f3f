/*
 * Turns a list of blocks into one string, either as plain text or as Markdown. Both writers give
 * joinBlocks a function for a single block, while the gap after each block depends only on that
 * block and the next. Text goes through its runs: writeLinks groups them by address, the functions
 * of the format write each group, and layOut adds quote signs, indentation and the marker last.
 * Markdown is escaped before marks are put around it, since escaping later would break the marks
 * themselves.
 */
import {
  type Block,
  type CellBlock,
  getBlockText,
  getMarkerText,
  type Run,
  type TextBlock,
  toPictureText,
} from './blocks.ts';

const INDENT = '    ';

/** The items of a list follow each other without an empty line. One of another kind at the same depth begins a list. */
function isNextItem(block: TextBlock, next: TextBlock) {
  // A missing marker also counts as no number, so a numbered item after an unmarked paragraph of
  // the same depth gets an empty line.
  const isOtherKind = (typeof block.marker === 'number') !== (typeof next.marker === 'number');
  return !!block.depth && next.marker !== undefined && !(block.depth === next.depth && isOtherKind);
}

function getGap(block: Block, next?: Block) {
  if (!next) return '\n';
  if (block.type !== 'text' || next.type !== 'text') return '\n\n';
  // The quoted empty line keeps both paragraphs in one quote, which a bare one would end.
  if (block.isQuote && next.isQuote && !block.depth && !next.depth) return '\n>\n';
  return isNextItem(block, next) ? '\n' : '\n\n';
}

const joinBlocks = (blocks: Block[], write: (block: Block) => string) =>
  blocks.map((block, index) => write(block) + getGap(block, blocks[index + 1])).join('');

function layOut(text: string, { depth = 0, isQuote }: TextBlock, marker?: string) {
  const prefix = (levels: number) => (isQuote ? '> ' : '') + INDENT.repeat(levels);
  // The marker stands one level further out than its text: at depth 2 it follows 4 spaces, and
  // later lines begin after 8. A block with a marker needs a depth of at least 1, as repeat throws
  // for a negative count.
  const start = marker ? `${prefix(depth - 1)}${marker} ` : prefix(depth);
  return start + text.replaceAll('\n', `\n${prefix(depth)}`);
}

const isPlainAddress = (text: string, href: string) => href.replace(/\/$/, '') === text.replace(/\/$/, '');

/** The same for an address however it is written: with or without its scheme and gaps, and in any script. */
function normaliseAddress(address: string) {
  // The pattern also matches when there is no scheme, so a bare address gets one too. URL then
  // writes the host in lower case and in ASCII, which makes both spellings equal.
  const url = address.replace(/\s/g, '').replace(/^(https?:\/\/|mailto:|tel:|sms:)?/, 'http://');
  return URL.canParse(url) ? new URL(url).href : url;
}

/** A link of several styles comes in several runs, and its address is written once. */
function writeLinks(runs: Run[], write: (runs: Run[]) => string, writeLink: (runs: Run[], href: string) => string) {
  const links: Run[][] = [];
  for (const run of runs) {
    // Only neighbours are joined. Runs without an address are equal in that and form groups of
    // their own.
    const last = links.at(-1);
    if (last && last[0]?.href === run.href) last.push(run);
    else links.push([run]);
  }
  return links.map((link) => (link[0]?.href ? writeLink(link, link[0].href) : write(link))).join('');
}

const getRunsText = (runs: Run[]) => runs.map(({ text }) => text).join('');

const writePlainRuns = (runs: Run[]) =>
  writeLinks(runs, getRunsText, (link, href) => {
    const text = getRunsText(link);
    const core = text.trim();
    const isAddress = isPlainAddress(normaliseAddress(core), normaliseAddress(href));
    // The replacement is a function so that a "$" in the text or address is taken literally.
    return isAddress ? text : text.replace(core, () => `${core} (${href})`);
  });

const hasLinks = ({ runs }: CellBlock) => runs.some(({ href }) => href);

export const writePlainText = (blocks: Block[]) =>
  joinBlocks(blocks, (block) => {
    if (block.type === 'picture') return block.originalUrl;
    if (block.type === 'sketch') return getBlockText(toPictureText(block));
    if (block.type === 'table')
      return block.rows
        .map((row) => row.map((cell) => (hasLinks(cell) ? writePlainRuns(cell.runs) : cell.text)).join('\t'))
        .join('\n');
    return layOut(
      writePlainRuns(block.runs),
      block,
      block.marker === undefined ? undefined : getMarkerText(block.marker),
    );
  });

/**
 * Backslashes are escaped in the first pass, since later they would double those just added. The
 * other two passes concern only the start of a line: "1. May" gets a backslash before its dot,
 * while "1.5" stays.
 */
const escapeMarkdown = (text: string) =>
  text
    .replace(/[\\`*_[\]<>~|&]/g, '\\$&')
    .replace(/^( *)([#+=-])/gm, '$1\\$2')
    .replace(/^( *\d+)([.)])(?= |$)/gm, '$1\\$2');

/** The fence is longer than any run of backticks in the code. */
const getFence = (code: string, least: number) =>
  '`'.repeat((code.match(/`+/g) ?? []).reduce((longest, run) => Math.max(longest, run.length + 1), least));

function writeCode(code: string) {
  // Code with a single backtick gets a fence of two, and the spaces keep a backtick at its edge
  // from joining the fence.
  const [fence, gap] = [getFence(code, 1), code.includes('`') ? ' ' : ''];
  return fence + gap + code.replace(/\s+/g, ' ') + gap + fence;
}

function writeRun({ text, bold, italic, strike, code }: Run) {
  // A mark beside a space would be read as text.
  const core = text.trim();
  if (!core) return text;
  const [before, after] = [text.slice(0, text.indexOf(core)), text.slice(text.trimEnd().length)];

  // Within code, backslashes would be shown, so it is not escaped.
  let markup = code ? writeCode(core) : escapeMarkdown(core);
  if (strike) markup = `~~${markup}~~`;
  if (italic) markup = `*${markup}*`;
  if (bold) markup = `**${markup}**`;
  return before + markup + after;
}

const joinRuns = (runs: Run[]) => runs.map(writeRun).join('');

function writeLink(link: Run[], href: string) {
  // A "|" would end the cell of a table.
  const address = href.replace(/[<>|]/g, encodeURIComponent);
  // Unlike in plain text, the address must match as written, because this short form shows the
  // address in place of the text.
  if (isPlainAddress(getRunsText(link), href)) return `<${address}>`;
  const markup = joinRuns(link);
  const core = markup.trim();
  // Spaces stay outside the brackets, and a link of spaces alone loses its address.
  return core ? markup.replace(core, () => `[${core}](<${address}>)`) : markup;
}

const writeRuns = (runs: Run[]) => writeLinks(runs, joinRuns, writeLink);

const writeCell = (cell: CellBlock) =>
  (hasLinks(cell) ? writeRuns(cell.runs) : escapeMarkdown(cell.text)).replaceAll('\n', '<br>');

function writeTable(rows: CellBlock[][]) {
  const [head = [], ...body] = rows.map((row) => row.map(writeCell));
  // The second row decides the alignment, as the first becomes the head. A table of one row gets
  // plain rules.
  const rules = rows[1]?.map(({ align }) => (align === 'right' ? '--:' : '---')) ?? head.map(() => '---');
  return [head, rules, ...body].map((row) => `| ${row.join(' | ')} |`).join('\n');
}

function writeTextBlock(block: TextBlock) {
  if (block.isCode) {
    const code = getBlockText(block);
    return [getFence(code, 3) + (block.language ?? ''), code, getFence(code, 3)].join('\n');
  }
  const text = writeRuns(block.runs);
  // A heading ends with its line, so breaks become spaces. Elsewhere two spaces before a break
  // make Markdown keep it.
  return block.headingLevel
    ? `${'#'.repeat(block.headingLevel)} ${text.replaceAll('\n', ' ')}`
    : text.replaceAll('\n', '  \n');
}

export const writeMarkdown = (blocks: Block[]) =>
  joinBlocks(blocks, (block) => {
    if (block.type === 'picture') return `!${writeLink([{ text: 'Image' }], block.originalUrl)}`;
    if (block.type === 'sketch') return writeTextBlock(toPictureText(block));
    if (block.type === 'table') return writeTable(block.rows);
    // Markdown knows check boxes only within list items, so a marker with a bracket gets a dash
    // before it.
    const marker = block.marker === undefined ? undefined : getMarkerText(block.marker).replace('[', '- [');
    return layOut(writeTextBlock(block), block, marker);
  });
