import { escape as escapeMarkup } from 'es-toolkit';
import type { Settings } from '../../../../settings.ts';
import { cannotExport } from '../exportRefusals.ts';
import { withHeadlessPage } from '../headlessPage.ts';
import { type Block, getMarkerText, type Marker, type Run, type TextBlock, toPictureText } from './blocks.ts';
import type { Pictures } from './pictures.ts';

/** In inches. */
const PAPER = { paperWidth: 8.27, paperHeight: 11.69 };
const MARGIN = 0.83;

const SYMBOLS: Partial<Record<Marker, string>> = { bullet: '•', open: '☐', done: '☑' };

/** Everything in the page is text or data: it runs and fetches nothing. */
const HEAD = `<!doctype html><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src data:; style-src 'unsafe-inline'">
<style>
body { margin: 0; color: #1b2536; font: 10.5pt/1.45 Inter, system-ui, sans-serif; overflow-wrap: anywhere; }
h1, h2, h3, h4, h5, h6 { margin: 14pt 0 5pt; font-size: 12pt; line-height: 1.25; break-after: avoid; }
h1 { margin-top: 0; font-size: 22pt; }
h2 { font-size: 16pt; }
h3 { font-size: 13.5pt; }
p { margin: 0 0 6pt; white-space: pre-wrap; }
.marker { display: inline-block; width: 20pt; margin-inline-start: -20pt; }
.quote { color: #5b6473; }
a { color: #2149c4; }
img { display: block; max-width: 100%; max-height: 50vh; margin-bottom: 8pt; break-inside: avoid; }
table { width: 100%; margin-bottom: 10pt; border-collapse: collapse; table-layout: fixed; font-size: 9pt; }
td { padding: 4pt; border: 0.5pt solid #c9cdd3; vertical-align: top; white-space: pre-wrap; }
</style>`;

const TAGS = { bold: 'b', italic: 'i', underline: 'u', strike: 's', code: 'code' } as const;

function writeRun({ text, href, ...styles }: Run) {
  const tags = Object.entries(TAGS).flatMap(([style, tag]) => (styles[style as keyof typeof TAGS] ? tag : []));
  const markup = tags.reduce((inner, tag) => `<${tag}>${inner}</${tag}>`, escapeMarkup(text));
  return href ? `<a href="${escapeMarkup(href)}">${markup}</a>` : markup;
}

function writeText({ runs, headingLevel, isCode, isQuote, depth = 0, marker }: TextBlock) {
  const text = runs.map((run) => writeRun({ ...run, code: run.code || isCode })).join('');
  if (headingLevel) return `<h${headingLevel} dir="auto">${text}</h${headingLevel}>`;

  const start = marker === undefined ? '' : `<span class="marker">${SYMBOLS[marker] ?? getMarkerText(marker)}</span>`;
  const indent = 20 * (depth + Number(!!isQuote));
  return `<p dir="auto" class="${isQuote ? 'quote' : ''}" style="margin-inline-start: ${indent}pt">${start}${text}</p>`;
}

function writeTable(rows: string[][]) {
  const body = rows.map((row) => `<tr>${row.map((text) => `<td dir="auto">${escapeMarkup(text)}</td>`).join('')}</tr>`);
  return `<table>${body.join('')}</table>`;
}

const writeHtml = (blocks: Block[], pictures: Pictures) =>
  HEAD +
  blocks
    .map((block) => {
      if (block.type === 'text') return writeText(block);
      if (block.type === 'table') return writeTable(block.rows);
      const picture = pictures.get(block);
      if (!picture) return writeText(toPictureText(block));
      return `<img src="data:image/jpeg;base64,${picture.data.toString('base64')}" width="${picture.width}">`;
    })
    .join('\n');

/** For letters that our font lacks: a browser sets them in the fonts of the machine, in either direction. */
export async function printPdf(browser: Settings['browser'], blocks: Block[], pictures: Pictures) {
  if (!browser.program) throw cannotExport('The PDF font lacks some letters - try Word');

  return withHeadlessPage(browser, async (page) => {
    const { frameTree } = await page.send<{ frameTree: { frame: { id: string } } }>('Page.getFrameTree');
    await page.send('Page.setDocumentContent', { frameId: frameTree.frame.id, html: writeHtml(blocks, pictures) });
    await page.send('Runtime.evaluate', {
      expression: 'Promise.allSettled(Array.from(document.images, (image) => image.decode()))',
      awaitPromise: true,
    });
    const margins = { marginTop: MARGIN, marginBottom: MARGIN, marginLeft: MARGIN, marginRight: MARGIN };
    const { data } = await page.send<{ data: string }>('Page.printToPDF', { ...PAPER, ...margins });
    return Buffer.from(data, 'base64');
  });
}
