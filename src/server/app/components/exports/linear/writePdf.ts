import { createRequire } from 'node:module';
import { buffer } from 'node:stream/consumers';
import { sum } from 'es-toolkit';
import PDFDocument from 'pdfkit';
import { normalizeText } from '#common/utils/normalizeText.ts';
import {
  type Block,
  type CellBlock,
  getBlockText,
  getDocumentTitle,
  getMarkerSymbol,
  isCaption,
  type Run,
  type TableBlock,
  type TextBlock,
  toPictureText,
} from './blocks.ts';
import { CELL_PADDING, fitTable } from './fitTable.ts';
import { fitPicture, PICTURE_GAP, type Picture, type Pictures } from './pictures.ts';

type Pdf = PDFKit.PDFDocument;

/** In points. */
const MARGIN = 60;
const INDENT = 20;
const TEXT_SIZE = 10.5;
const TABLE_TYPE_SIZE = 9;
const HEADING_SIZES = [22, 16, 13.5, 12];
/** The height of a caption of one line, with the gap above it. */
const CAPTION_ROOM = 30;
const COLORS = { text: '#1b2536', quote: '#5b6473', link: '#2149c4', rule: '#c9cdd3' };

/** The font comes in one file for each of these. The first that fits counts; "latin" takes the rest. */
const SUBSETS = Object.entries({
  cyrillic: /[\u0400-\u045f\u0490\u0491\u2116]/,
  'cyrillic-ext': /[\u0460-\u052f]/,
  greek: /[\u0370-\u03ff]/,
  'greek-ext': /[\u1f00-\u1fff]/,
  vietnamese: /[\u1ea0-\u1ef9]/,
  'latin-ext': /[\u0100-\u0130\u0132-\u0151\u0154-\u02af\u1e00-\u1e9f\u20a0-\u20ab\u20ad-\u20c0]/,
});
const FOREIGN_LETTER = /[^\P{L}\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}\p{Script=Common}]/u;

const { resolve } = createRequire(import.meta.url);

const getSubset = (character: string) => SUBSETS.find(([, pattern]) => pattern.test(character))?.[0] ?? 'latin';

type Face = Partial<Run> & { isHeading?: boolean };

function getFont(subset: string, { bold, italic, code, isHeading }: Face) {
  if (isHeading && subset !== 'greek-ext')
    return resolve(`@fontsource/source-serif-4/files/source-serif-4-${subset}-600-normal.woff`);
  const family = code && subset !== 'greek-ext' ? 'roboto-mono' : 'inter';
  return resolve(
    `@fontsource/${family}/files/${family}-${subset}-${bold ? 600 : 400}-${italic ? 'italic' : 'normal'}.woff`,
  );
}

/** Each piece can be set in one font file. */
function splitBySubset(run: Run & Face) {
  const pieces: (Run & Face & { subset: string })[] = [];
  for (const character of normalizeText(run.text, 'NFC').replaceAll('\t', '    ')) {
    const [last, subset] = [pieces.at(-1), getSubset(character)];
    if (last && (last.subset === subset || character === ' ')) last.text += character;
    else pieces.push({ ...run, text: character, subset });
  }
  return pieces;
}

function makeRoom(pdf: Pdf, height: number) {
  if (pdf.y > MARGIN && pdf.y + height > pdf.page.maxY()) pdf.addPage();
}

type Box = { x: number; width: number; align?: TextBlock['align'] };

/** One line of text at a time: a continued text does not survive a line break. */
function writeRuns(pdf: Pdf, runs: (Run & Face)[], box: Box, color = COLORS.text) {
  const lines: (Run & Face)[][] = [[]];
  for (const run of runs) {
    for (const [index, text] of run.text.split('\n').entries()) {
      if (index > 0) lines.push([]);
      lines.at(-1)?.push({ ...run, text });
    }
  }
  for (const pieces of lines.map((line) => line.flatMap(splitBySubset))) {
    pdf.x = box.x;
    if (pieces.length === 0) pdf.moveDown();
    for (const [index, piece] of pieces.entries()) {
      pdf
        .font(getFont(piece.subset, piece))
        .fillColor(piece.href ? COLORS.link : (!piece.highlight && piece.color) || color);
      pdf.text(piece.text, {
        width: box.width,
        align: box.align ?? 'left',
        lineGap: 2,
        continued: index < pieces.length - 1,
        link: piece.href ?? null,
        underline: !!(piece.underline || piece.href),
        strike: !!piece.strike,
      });
    }
  }
}

const getTextWidth = (pdf: Pdf) => pdf.page.width - 2 * MARGIN;

function writeMarker(pdf: Pdf, marker: NonNullable<TextBlock['marker']>, x: number) {
  const { y } = pdf;
  if (marker === 'open' || marker === 'done') {
    pdf
      .lineWidth(0.8)
      .roundedRect(x + 2, y + 2, 9, 9, 2)
      .stroke(COLORS.quote);
    if (marker === 'done')
      pdf
        .moveTo(x + 4, y + 6.5)
        .lineTo(x + 6, y + 8.5)
        .lineTo(x + 9, y + 4.5)
        .stroke(COLORS.text);
    return;
  }
  pdf.font(getFont('latin', {})).fillColor(COLORS.text);
  pdf.text(getMarkerSymbol(marker), x + 2, y, { lineBreak: false });
}

function writeText(pdf: Pdf, { runs, headingLevel, isTitle, isCode, isQuote, depth = 0, marker }: TextBlock) {
  const size = (headingLevel && HEADING_SIZES[headingLevel - 1]) || TEXT_SIZE;
  const indent = Math.min((depth + Number(!!isQuote)) * INDENT, getTextWidth(pdf) / 2);
  if (headingLevel && pdf.y > MARGIN) pdf.y += size * 0.6;
  const isHeading = isTitle || !!headingLevel;
  // A heading stays with what follows it, be it the first two rows of a table.
  makeRoom(pdf, size * (isHeading ? 7 : 2));
  pdf.fontSize(size);
  if (marker !== undefined) writeMarker(pdf, marker, MARGIN + indent - INDENT);

  const styled = runs.map((run) => ({ ...run, isHeading, code: run.code || isCode }));
  writeRuns(
    pdf,
    styled,
    { x: MARGIN + indent, width: getTextWidth(pdf) - indent },
    isQuote ? COLORS.quote : COLORS.text,
  );
  pdf.y += depth ? 3 : 7;
}

function writePicture(pdf: Pdf, picture: Picture, next?: Block) {
  // Two tall ones share a page.
  const size = fitPicture(picture, getTextWidth(pdf), pdf.page.height / 2 - MARGIN - PICTURE_GAP);
  makeRoom(pdf, size.height + (isCaption(next) ? CAPTION_ROOM : 0));
  const { y } = pdf;
  pdf.image(picture.data, MARGIN, y, size);
  pdf.y = y + size.height + PICTURE_GAP;
}

const getCellFont = ({ text, runs }: CellBlock) =>
  getFont([...text].map(getSubset).find((subset) => subset !== 'latin') ?? 'latin', { bold: runs[0]?.bold });

function writeTable(pdf: Pdf, table: TableBlock) {
  const { widths, typeSize } = fitTable(table, getTextWidth(pdf), TABLE_TYPE_SIZE);
  const columns = widths.map((width, index) => ({ x: MARGIN + sum(widths.slice(0, index)), width }));
  const padding = CELL_PADDING * typeSize;
  pdf.fontSize(typeSize).fillColor(COLORS.text);
  const heights = table.rows.map((row) => {
    const heightsOfCells = row.map((cell, index) => {
      const box = { width: columns[index].width - 2 * padding, lineGap: 2 };
      return pdf.font(getCellFont(cell)).heightOfString(cell.text || ' ', box);
    });
    return 2 * padding + Math.max(...heightsOfCells);
  });
  for (const [rowIndex, row] of table.rows.entries()) {
    const height = heights[rowIndex];
    // The first row, which mostly names the columns, stays with the next.
    makeRoom(pdf, rowIndex === 0 ? sum(heights.slice(0, 2)) : height);

    const { y } = pdf;
    for (const [index, { runs, align, background = '#ffffff' }] of row.entries()) {
      const { x, width } = columns[index];
      pdf.lineWidth(0.5).rect(x, y, width, height).fillAndStroke(background, COLORS.rule);
      pdf.y = y + padding;
      writeRuns(pdf, runs, { x: x + padding, width: width - 2 * padding, align });
    }
    pdf.y = y + height;
  }
  pdf.y += 10;
}

function getTexts(block: Block) {
  if (block.type === 'table') return block.rows.flat().map(({ text }) => text);
  return block.type === 'text' ? [getBlockText(block)] : [];
}

/** The font has only Latin, Greek and Cyrillic letters. */
export const hasForeignLetters = (blocks: Block[]) =>
  blocks.flatMap(getTexts).some((text) => FOREIGN_LETTER.test(text));

/** Writes the PDF without a browser. Symbols, highlights and the like are missing from it. */
export function writePdf(blocks: Block[], pictures: Pictures) {
  const pdf = new PDFDocument({
    size: 'A4',
    margin: MARGIN,
    font: getFont('latin', {}),
    info: { Title: getDocumentTitle(blocks) },
  });
  for (const [index, block] of blocks.entries()) {
    if (block.type === 'table') writeTable(pdf, block);
    else if (block.type === 'text') writeText(pdf, block);
    else {
      const picture = pictures.get(block);
      if (picture) writePicture(pdf, picture, blocks[index + 1]);
      else writeText(pdf, toPictureText(block));
    }
  }
  pdf.end();
  return buffer(pdf);
}
