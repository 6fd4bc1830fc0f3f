import { escape as escapeMarkup } from 'es-toolkit';
import type { Settings } from '#server/settings.ts';
import { cannotExport } from '../exportRefusals.ts';
import { withHeadlessPage } from '../headlessPage.ts';
import {
  type Block,
  type CellBlock,
  getDocumentTitle,
  getMarkerSymbol,
  type Run,
  type TableBlock,
  type TextBlock,
  toPictureText,
} from './blocks.ts';
import { CELL_PADDING, fitTable } from './fitTable.ts';
import { fitPicture, PICTURE_GAP, type Pictures } from './pictures.ts';
import { readPrintFonts } from './printFonts.ts';

/** In inches. */
const PAPER = { paperWidth: 8.27, paperHeight: 11.69 };
const MARGIN = 0.83;
/** In points. */
const TEXT_WIDTH = 72 * (PAPER.paperWidth - 2 * MARGIN);
/** Two tall ones share a page. */
const MAX_PICTURE_HEIGHT = 36 * (PAPER.paperHeight - 2 * MARGIN) - PICTURE_GAP;
const TABLE_TYPE_SIZE = 9;

/** Everything in the page is text or data: it runs and fetches nothing. */
const HEAD = `<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src data:; font-src data:; style-src 'unsafe-inline'">
<style>
body { margin: 0; color: #1b2536; font: 10.5pt/1.45 Inter, system-ui, 'Noto Color Emoji', sans-serif; overflow-wrap: anywhere; font-variant-emoji: unicode; print-color-adjust: exact; }
h1, h2, h3, h4, h5, h6, p.title { margin: 14pt 0 5pt; font: 600 12pt/1.25 'Source Serif 4', Georgia, 'Noto Color Emoji', serif; break-after: avoid; }
h1 { margin-top: 0; font-size: 22pt; }
h2 { font-size: 16pt; }
h3 { font-size: 13.5pt; }
[dir] { unicode-bidi: plaintext; }
b { font-weight: 600; }
p { margin: 0 0 6pt; tab-size: 20; white-space: pre-wrap; orphans: 2; widows: 2; }
p.item { margin-bottom: 2pt; }
p.item + p:not(.item, .title) { margin-top: 6pt; }
p.done { color: #5b6473; text-decoration: line-through; }
.marker { display: inline-block; width: 20pt; margin-inline-start: -20pt; }
p.small { color: #5f6672; font-size: 9pt; }
p.quote { margin: 0; padding-block: 2pt; padding-inline-start: 10pt; border-inline-start: 1.5pt solid #c9cdd3; color: #5b6473; }
p.quote + p:not(.quote, .title) { margin-top: 7pt; }
code { font-family: 'Roboto Mono', 'Noto Color Emoji', monospace; font-size: 9.5pt; }
:not(.code) > code { padding: 0 2pt; border-radius: 2pt; background: #f2f3f5; }
p.code { tab-size: 4; margin: 4pt 0 8pt; padding: 6pt 9pt; border-radius: 3pt; background: #f2f3f5; box-decoration-break: clone; }
a { color: #2149c4; }
:has(+ .caption) { break-after: avoid; }
img { display: block; margin-bottom: ${PICTURE_GAP}pt; break-inside: avoid; }
img:has(+ .caption) { margin-bottom: 4pt; }
p.caption:not(:has(+ .caption)) { margin-bottom: 12pt; }
table { width: calc(100% - 1pt); margin-bottom: 10pt; border-collapse: collapse; table-layout: fixed; }
tr { break-inside: avoid; }
tr:first-child:not(:last-child) { break-after: avoid; }
td { padding: 0.45em ${CELL_PADDING}em; border: 0.5pt solid #c9cdd3; vertical-align: top; white-space: pre-wrap; }
</style>`;

const TAGS = { bold: 'b', italic: 'i', underline: 'u', strike: 's', code: 'code' } as const;

function writeRun({ text, href, color, highlight, isMention, ...styles }: Run) {
  const tags = Object.entries(TAGS).flatMap(([style, tag]) => (styles[style as keyof typeof TAGS] ? tag : []));
  // In a text of the other direction, the punctuation of a name or an address would part from its letters.
  const isIsolated = isMention || (href && !/\s/.test(text));
  const written = isIsolated ? `<bdi>${escapeMarkup(text)}</bdi>` : escapeMarkup(text);
  const markup = tags.reduce((inner, tag) => `<${tag}>${inner}</${tag}>`, written);
  const look = [color && `color: ${color}`, highlight && `background: ${highlight}`].filter(Boolean).join('; ');
  const shown = look ? `<span style="${look}">${markup}</span>` : markup;
  return href ? `<a href="${escapeMarkup(href)}">${shown}</a>` : shown;
}

function writeText(block: TextBlock) {
  const { runs, headingLevel, isCode, isQuote, isSmall, isTitle, align, depth = 0, marker } = block;
  const text = runs.map((run) => writeRun({ ...run, code: run.code || isCode })).join('');
  const alignment = align ? `text-align: ${align};` : '';
  if (headingLevel) return `<h${headingLevel} dir="auto" style="${alignment}">${text}</h${headingLevel}>`;

  const classes = Object.entries({
    title: isTitle,
    item: depth > 0,
    done: marker === 'done',
    small: isSmall,
    quote: isQuote,
    caption: block.isCaption,
    code: isCode,
  })
    .filter(([, isSet]) => isSet)
    .map(([name]) => name);
  const start = marker === undefined ? '' : `<span class="marker">${getMarkerSymbol(marker)}</span>`;
  const style = `margin-inline-start: ${20 * depth}pt; ${alignment}`;
  return `<p dir="auto" class="${classes.join(' ')}" style="${style}">${start}${text}</p>`;
}

function writeCell({ runs, align, background }: CellBlock) {
  const look = [align && `text-align: ${align}`, background && `background: ${background}`].filter(Boolean).join('; ');
  return `<td dir="auto" style="${look}">${runs.map(writeRun).join('')}</td>`;
}

function writeTable(table: TableBlock) {
  const { widths, typeSize } = fitTable(table, TEXT_WIDTH, TABLE_TYPE_SIZE);
  const columns = widths.map((width) => `<col style="width: ${(100 * width) / TEXT_WIDTH}%">`);
  return `<table style="font-size: ${typeSize}pt">${columns.join('')}${table.rows.map((row) => `<tr>${row.map(writeCell).join('')}</tr>`).join('')}</table>`;
}

const writeBody = (blocks: Block[], pictures: Pictures) =>
  blocks
    .map((block) => {
      if (block.type === 'text') return writeText(block);
      if (block.type === 'table') return writeTable(block);
      const picture = pictures.get(block);
      if (!picture) return writeText(toPictureText(block));
      const { width, height } = fitPicture(picture, TEXT_WIDTH, MAX_PICTURE_HEIGHT);
      const source = `data:image/jpeg;base64,${picture.data.toString('base64')}`;
      return `<img src="${source}" style="width: ${width}pt; height: ${height}pt">`;
    })
    .join('\n');

/** Prints as on the board, in every script and direction: what our fonts lack comes from those of the machine. */
export async function printPdf(browser: Settings['browser'], blocks: Block[], pictures: Pictures, locale: string) {
  if (!browser.program) throw cannotExport('The PDF font lacks some letters - try Word');

  const body = writeBody(blocks, pictures);
  const title = escapeMarkup(getDocumentTitle(blocks));
  // Chinese and Japanese share characters, but each draw some of them in their own way.
  const html = `<!doctype html><html lang="${escapeMarkup(locale)}">${HEAD}<title>${title}</title><style>${await readPrintFonts(body)}</style>${body}`;

  return withHeadlessPage(browser, async (page) => {
    const { frameTree } = await page.send<{ frameTree: { frame: { id: string } } }>('Page.getFrameTree');
    await page.send('Page.setDocumentContent', { frameId: frameTree.frame.id, html });
    await page.send('Runtime.evaluate', {
      // Fonts load once a layout has asked for them.
      expression:
        'document.body.offsetHeight; Promise.allSettled([document.fonts.ready, ...Array.from(document.images, (image) => image.decode())])',
      awaitPromise: true,
    });
    const margins = { marginTop: MARGIN, marginBottom: MARGIN, marginLeft: MARGIN, marginRight: MARGIN };
    const { data } = await page.send<{ data: string }>('Page.printToPDF', { ...PAPER, ...margins });
    return Buffer.from(data, 'base64');
  });
}
