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
  const isOtherKind = (typeof block.marker === 'number') !== (typeof next.marker === 'number');
  return !!block.depth && next.marker !== undefined && !(block.depth === next.depth && isOtherKind);
}

function getGap(block: Block, next?: Block) {
  if (!next) return '\n';
  if (block.type !== 'text' || next.type !== 'text') return '\n\n';
  if (block.isQuote && next.isQuote && !block.depth && !next.depth) return '\n>\n';
  return isNextItem(block, next) ? '\n' : '\n\n';
}

const joinBlocks = (blocks: Block[], write: (block: Block) => string) =>
  blocks.map((block, index) => write(block) + getGap(block, blocks[index + 1])).join('');

function layOut(text: string, { depth = 0, isQuote }: TextBlock, marker?: string) {
  const prefix = (levels: number) => (isQuote ? '> ' : '') + INDENT.repeat(levels);
  const start = marker ? `${prefix(depth - 1)}${marker} ` : prefix(depth);
  return start + text.replaceAll('\n', `\n${prefix(depth)}`);
}

const isPlainAddress = ({ text, href }: Run) => !!href && href.replace(/\/$/, '') === text.replace(/\/$/, '');

const withAddress = (run: Run) => (run.href && !run.href.includes(run.text) ? `${run.text} (${run.href})` : run.text);

export const writePlainText = (blocks: Block[]) =>
  joinBlocks(blocks, (block) => {
    if (block.type === 'picture' || block.type === 'sketch') return getBlockText(toPictureText(block));
    if (block.type === 'table') return block.rows.map((row) => row.map(({ text }) => text).join('\t')).join('\n');
    return layOut(
      block.runs.map(withAddress).join(''),
      block,
      block.marker === undefined ? undefined : getMarkerText(block.marker),
    );
  });

const escapeMarkdown = (text: string) =>
  text
    .replace(/[\\`*_[\]<>~|&]/g, '\\$&')
    .replace(/^( *)([#+=-])/gm, '$1\\$2')
    .replace(/^( *\d+)([.)])(?= |$)/gm, '$1\\$2');

/** Longer than any run of backticks in the code. */
const getFence = (code: string, least: number) =>
  '`'.repeat((code.match(/`+/g) ?? []).reduce((longest, run) => Math.max(longest, run.length + 1), least));

function writeCode(code: string) {
  const [fence, gap] = [getFence(code, 1), code.includes('`') ? ' ' : ''];
  return fence + gap + code.replace(/\s+/g, ' ') + gap + fence;
}

function writeRun(run: Run) {
  const { text, bold, italic, strike, code, href } = run;
  if (isPlainAddress(run)) return `<${href}>`;
  // A mark beside a space would be read as text.
  const core = text.trim();
  if (!core) return text;
  const [before, after] = [text.slice(0, text.indexOf(core)), text.slice(text.trimEnd().length)];

  let markup = code ? writeCode(core) : escapeMarkdown(core);
  if (strike) markup = `~~${markup}~~`;
  if (italic) markup = `*${markup}*`;
  if (bold) markup = `**${markup}**`;
  return before + (href ? `[${markup}](<${href.replace(/[<>]/g, encodeURIComponent)}>)` : markup) + after;
}

function writeTable(rows: CellBlock[][]) {
  const [head = [], ...body] = rows.map((row) => row.map(({ text }) => escapeMarkdown(text).replaceAll('\n', '<br>')));
  const rules = rows[1]?.map(({ align }) => (align === 'right' ? '--:' : '---')) ?? head.map(() => '---');
  return [head, rules, ...body].map((row) => `| ${row.join(' | ')} |`).join('\n');
}

function writeTextBlock(block: TextBlock) {
  if (block.isCode) {
    const code = getBlockText(block);
    return [getFence(code, 3) + (block.language ?? ''), code, getFence(code, 3)].join('\n');
  }
  const text = block.runs.map(writeRun).join('');
  return block.headingLevel
    ? `${'#'.repeat(block.headingLevel)} ${text.replaceAll('\n', ' ')}`
    : text.replaceAll('\n', '  \n');
}

export const writeMarkdown = (blocks: Block[]) =>
  joinBlocks(blocks, (block) => {
    if (block.type === 'picture') return `!${writeRun({ text: 'Image', href: block.originalUrl })}`;
    if (block.type === 'sketch') return writeTextBlock(toPictureText(block));
    if (block.type === 'table') return writeTable(block.rows);
    const marker = block.marker === undefined ? undefined : getMarkerText(block.marker).replace('[', '- [');
    return layOut(writeTextBlock(block), block, marker);
  });
