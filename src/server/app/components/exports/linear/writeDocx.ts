import { escape as escapeMarkup, range } from 'es-toolkit';
import { strToU8, type Zippable, zipSync } from 'fflate';
import { splitByDirection, startsFromRight } from '#common/utils/textDirection.ts';
import {
  type Block,
  type CellBlock,
  getBlockText,
  getMarkerSymbol,
  isCaption,
  MAX_HEADING_LEVEL,
  type Marker,
  type Run,
  type TableBlock,
  type TextBlock,
  toPictureText,
} from './blocks.ts';
import { CELL_PADDING, fitTable } from './fitTable.ts';
import { fitPicture, type Picture, type Pictures } from './pictures.ts';

const SCHEMAS = 'http://schemas.openxmlformats.org';
const RELATIONS = `${SCHEMAS}/officeDocument/2006/relationships`;
const WORD = `xmlns:w="${SCHEMAS}/wordprocessingml/2006/main"`;
const DRAWING = `${SCHEMAS}/drawingml/2006`;
const WORD_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml';

/** In points. Paragraphs are measured in twentieths of one, pictures in 12,700ths, type in halves. */
const TEXT_WIDTH = 450;
const INDENT = 22;
const HEADING_SIZES = [22, 16, 14, 12];
const TEXT_SIZE = 11;
const SMALL_SIZE = 9;
const LINK_COLOR = '#2149c4';
const QUOTE_COLOR = '#5b6473';

/** Word knows no more levels. */
const LIST_LEVELS = 9;
/** Each of these markers has a list of its own in Word. */
const MARKERS = ['bullet', 'open', 'done'] as const;
const NUMBERS = MARKERS.length;

/** Control characters cannot stand in XML in any form. */
const escapeXml = (text: string) => escapeMarkup(text.replace(/[^\P{Cc}\n\t]|[\ufffe\uffff]/gu, ''));
const toFile = (xml: string) => strToU8(`<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${xml}`);
const toRelations = (entries: string[]) =>
  toFile(`<Relationships xmlns="${SCHEMAS}/package/2006/relationships">${entries.join('')}</Relationships>`);
const relation = (id: string, type: string, target: string) =>
  `<Relationship Id="${id}" Type="${RELATIONS}/${type}" Target="${escapeXml(target)}"${type === 'hyperlink' ? ' TargetMode="External"' : ''}/>`;

const CONTENT_TYPES = `<Types xmlns="${SCHEMAS}/package/2006/content-types">
<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
<Default Extension="jpg" ContentType="image/jpeg"/>
<Override PartName="/word/document.xml" ContentType="${WORD_TYPE}.document.main+xml"/>
<Override PartName="/word/styles.xml" ContentType="${WORD_TYPE}.styles+xml"/>
<Override PartName="/word/numbering.xml" ContentType="${WORD_TYPE}.numbering+xml"/>
</Types>`;

/** Arabic and Hebrew letters have a size of their own, as they have a boldness. */
const writeSize = (points: number) =>
  `<w:sz w:val="${Math.floor(2 * points)}"/><w:szCs w:val="${Math.floor(2 * points)}"/>`;

/** The title is no part of Word's outline, which begins with the first headings below it. */
const headingStyle = (index: number) => `<w:style w:type="paragraph" w:styleId="Heading${index}">
<w:name w:val="${index === 0 ? 'Title' : `heading ${index}`}"/><w:basedOn w:val="Normal"/><w:next w:val="Normal"/><w:qFormat/>
<w:pPr><w:keepNext/><w:spacing w:before="240"/>${index > 0 ? `<w:outlineLvl w:val="${index - 1}"/>` : ''}</w:pPr>
<w:rPr><w:b/><w:bCs/>${writeSize(HEADING_SIZES[index] ?? TEXT_SIZE)}</w:rPr></w:style>`;

/** A4, which is 595 points wide. */
const PAPER = `<w:sectPr><w:pgSz w:w="11900" w:h="16840"/>
<w:pgMar w:top="1440" w:right="${10 * (595 - TEXT_WIDTH)}" w:bottom="1440" w:left="${10 * (595 - TEXT_WIDTH)}" w:header="720" w:footer="720" w:gutter="0"/></w:sectPr>`;

/** Tabs only come from pasted cells, and line them up. */
const TAB_STOPS = `<w:tabs>${range(60, TEXT_WIDTH, 60)
  .map((points) => `<w:tab w:val="left" w:pos="${20 * points}"/>`)
  .join('')}</w:tabs>`;

const STYLES = `<w:styles ${WORD}><w:docDefaults>
<w:rPrDefault><w:rPr><w:rFonts w:ascii="Calibri" w:hAnsi="Calibri" w:cs="Arial"/>${writeSize(TEXT_SIZE)}</w:rPr></w:rPrDefault>
<w:pPrDefault><w:pPr><w:spacing w:after="120"/></w:pPr></w:pPrDefault>
</w:docDefaults>
<w:style w:type="paragraph" w:default="1" w:styleId="Normal"><w:name w:val="Normal"/><w:qFormat/></w:style>
${range(MAX_HEADING_LEVEL).map(headingStyle).join('')}</w:styles>`;

const listLevel = (index: number, text: string) => `<w:lvl w:ilvl="${index}"><w:start w:val="1"/>
<w:numFmt w:val="${text.includes('%') ? 'decimal' : 'bullet'}"/><w:lvlText w:val="${text}"/><w:lvlJc w:val="left"/>
<w:pPr><w:ind w:left="${20 * INDENT * (index + 1)}" w:hanging="${20 * INDENT}"/></w:pPr></w:lvl>`;

const listKind = (id: number, getText: (level: number) => string) =>
  `<w:abstractNum w:abstractNumId="${id}"><w:multiLevelType w:val="hybridMultilevel"/>
${range(LIST_LEVELS)
  .map((level) => listLevel(level, getText(level)))
  .join('')}</w:abstractNum>`;

const LIST_KINDS = [
  ...MARKERS.map((marker, id) => listKind(id, () => getMarkerSymbol(marker))),
  listKind(NUMBERS, (level) => `%${level + 1}.`),
].join('');

/** Real lists, which go on in Word. A number that does not follow the last one of its depth begins another. */
function createNumbering() {
  const lists = MARKERS.map((_, kind) => `<w:num w:numId="${kind + 1}"><w:abstractNumId w:val="${kind}"/></w:num>`);
  let open: { id: number; next: number }[] = [];

  function getListId(marker: Marker, level: number) {
    const last = open[level];
    open = open.slice(0, level);
    if (typeof marker !== 'number') return MARKERS.indexOf(marker) + 1;
    if (last?.next !== marker)
      lists.push(`<w:num w:numId="${lists.length + 1}"><w:abstractNumId w:val="${NUMBERS}"/>
<w:lvlOverride w:ilvl="${level}"><w:startOverride w:val="${marker}"/></w:lvlOverride></w:num>`);
    const list = { id: last?.next === marker ? last.id : lists.length, next: marker + 1 };
    open[level] = list;
    return list.id;
  }

  return {
    write(marker: Marker, depth: number) {
      const level = Math.min(depth, LIST_LEVELS) - 1;
      return `<w:numPr><w:ilvl w:val="${level}"/><w:numId w:val="${getListId(marker, level)}"/></w:numPr>`;
    },
    toFile: () => toFile(`<w:numbering ${WORD}>${LIST_KINDS}${lists.join('')}</w:numbering>`),
  };
}

/** Keeps a paragraph on the page of the next one. */
const KEPT_WITH_NEXT = '<w:keepNext/>';

const toColor = (color: string) => color.slice(1).toUpperCase();
const shade = (color: string) => `<w:shd w:val="clear" w:color="auto" w:fill="${toColor(color)}"/>`;

type Look = { isFromRight: boolean; size?: number };

function writeRun(run: Run, { isFromRight: isParagraphFromRight, size }: Look) {
  const { bold, italic, underline, strike, code, href, color, highlight } = run;
  const textColor = href ? LINK_COLOR : color;
  const getStyle = (isFromRight: boolean) => [
    code && '<w:rFonts w:ascii="Courier New" w:hAnsi="Courier New"/>',
    bold && '<w:b/><w:bCs/>',
    italic && '<w:i/><w:iCs/>',
    strike && '<w:strike/>',
    textColor && `<w:color w:val="${toColor(textColor)}"/>`,
    size && writeSize(size),
    (underline || href) && '<w:u w:val="single"/>',
    highlight && shade(highlight),
    isFromRight && '<w:rtl/>',
  ];
  const writePiece = ({ piece, isFromRight }: { piece: string; isFromRight: boolean }) => {
    const lines = escapeXml(piece)
      .split('\n')
      .map((line) =>
        line
          .split('\t')
          .map((text) => `<w:t xml:space="preserve">${text}</w:t>`)
          .join('<w:tab/>'),
      );
    return `<w:r><w:rPr>${getStyle(isFromRight).filter(Boolean).join('')}</w:rPr>${lines.join('<w:br/>')}</w:r>`;
  };
  return splitByDirection(run.text, isParagraphFromRight).map(writePiece).join('');
}

/** Word takes "right" for the side where a line ends. */
const writeAlignment = (align: TextBlock['align'], isFromRight: boolean) =>
  align && `<w:jc w:val="${align === 'right' && isFromRight ? 'left' : align}"/>`;

function writeTable(table: TableBlock, writeCellRun: (run: Run, look: Look) => string) {
  const { widths, typeSize } = fitTable(table, TEXT_WIDTH, TEXT_SIZE);
  const borders = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV'].map(
    (side) => `<w:${side} w:val="single" w:sz="4" w:color="C9CDD3"/>`,
  );
  const grid = widths.map((width) => `<w:gridCol w:w="${Math.round(20 * width)}"/>`);
  const padding = Math.round(20 * CELL_PADDING * typeSize);
  const margins = ['left', 'right'].map((side) => `<w:${side} w:w="${padding}" w:type="dxa"/>`);
  const writeCell = ({ runs, text, align, background }: CellBlock, column: number, isInFirstRow: boolean) => {
    const isFromRight = startsFromRight(text);
    const look = [isInFirstRow && KEPT_WITH_NEXT, isFromRight && '<w:bidi/>', writeAlignment(align, isFromRight)];
    return `<w:tc><w:tcPr><w:tcW w:w="${Math.round(20 * (widths[column] ?? 0))}" w:type="dxa"/>${background ? shade(background) : ''}</w:tcPr><w:p><w:pPr>${look.filter(Boolean).join('')}</w:pPr>${runs
      .map((run) => writeCellRun(run, { isFromRight, size: typeSize }))
      .join('')}</w:p></w:tc>`;
  };
  const body = table.rows.map(
    (row, index) => `<w:tr>${row.map((cell, column) => writeCell(cell, column, index === 0)).join('')}</w:tr>`,
  );
  // An empty paragraph follows the table: two tables in a row would merge.
  return `<w:tbl><w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblBorders>${borders.join('')}</w:tblBorders>
<w:tblLayout w:type="fixed"/><w:tblCellMar>${margins.join('')}</w:tblCellMar></w:tblPr>
<w:tblGrid>${grid.join('')}</w:tblGrid>${body.join('')}</w:tbl><w:p/>`;
}

/** Without them some programs move the picture away from the margin. */
const NO_MARGINS = 'distT="0" distB="0" distL="0" distR="0"';

function writePicture(picture: Picture, number: number, next?: Block) {
  const { width, height } = fitPicture(picture, TEXT_WIDTH, TEXT_WIDTH);
  const extent = `cx="${Math.round(width * 12_700)}" cy="${Math.round(height * 12_700)}"`;
  const name = `id="${number}" name="Image ${number}"`;
  const look = isCaption(next) ? KEPT_WITH_NEXT : '';
  return `<w:p><w:pPr>${look}</w:pPr><w:r><w:drawing><wp:inline xmlns:wp="${DRAWING}/wordprocessingDrawing" ${NO_MARGINS}><wp:extent ${extent}/><wp:docPr ${name}/>
<a:graphic xmlns:a="${DRAWING}/main"><a:graphicData uri="${DRAWING}/picture"><pic:pic xmlns:pic="${DRAWING}/picture">
<pic:nvPicPr><pic:cNvPr ${name}/><pic:cNvPicPr/></pic:nvPicPr>
<pic:blipFill><a:blip r:embed="r${number}"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill>
<pic:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${extent}/></a:xfrm><a:prstGeom prst="rect"/></pic:spPr>
</pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>`;
}

export function writeDocx(blocks: Block[], pictures: Pictures) {
  const relations = [relation('r0', 'styles', 'styles.xml'), relation('r1', 'numbering', 'numbering.xml')];
  const media: Zippable = {};
  const numbering = createNumbering();
  const relate = (type: string, target: string) => relations.push(relation(`r${relations.length}`, type, target)) - 1;

  const writeLinkedRun = (run: Run, look: Look) =>
    run.href
      ? `<w:hyperlink r:id="r${relate('hyperlink', run.href)}">${writeRun(run, look)}</w:hyperlink>`
      : writeRun(run, look);

  function writeParagraph(block: TextBlock, next?: Block) {
    const { runs, headingLevel, isTitle, isCode, isQuote, isSmall, align, depth = 0, marker } = block;
    const indent = depth + Number(!!isQuote);
    const text = getBlockText(block);
    const isFromRight = startsFromRight(text);
    const look = [
      headingLevel && `<w:pStyle w:val="Heading${headingLevel - 1}"/>`,
      (isTitle || isCaption(next)) && KEPT_WITH_NEXT,
      marker !== undefined && numbering.write(marker, depth),
      isQuote &&
        `<w:pBdr><w:${isFromRight ? 'right' : 'left'} w:val="single" w:sz="12" w:space="8" w:color="C9CDD3"/></w:pBdr>`,
      isCode && shade('#f2f3f5'),
      // The marker of a list ends at the next tab stop, too.
      marker === undefined && !isCode && text.includes('\t') && TAB_STOPS,
      isFromRight && '<w:bidi/>',
      depth > 0 && next?.type === 'text' && next.depth && '<w:spacing w:after="40"/>',
      marker === undefined && indent > 0 && `<w:ind w:left="${20 * INDENT * indent}"/>`,
      writeAlignment(align, isFromRight),
    ];
    const written = runs.map((run) =>
      writeLinkedRun(
        { ...run, code: run.code || isCode, color: run.color ?? (isQuote ? QUOTE_COLOR : undefined) },
        { isFromRight, size: isSmall ? SMALL_SIZE : undefined },
      ),
    );
    return `<w:p><w:pPr>${look.filter(Boolean).join('')}</w:pPr>${written.join('')}</w:p>`;
  }

  function writeBlock(block: Block, index: number) {
    if (block.type === 'text') return writeParagraph(block, blocks[index + 1]);
    if (block.type === 'table') return writeTable(block, writeLinkedRun);
    const picture = pictures.get(block);
    if (!picture) return writeParagraph(toPictureText(block));

    const path = `media/${relations.length}.jpg`;
    media[`word/${path}`] = [picture.data, { level: 0 }];
    return writePicture(picture, relate('image', path), blocks[index + 1]);
  }

  const body = blocks.map(writeBlock).join('\n') || '<w:p/>';
  return zipSync({
    '[Content_Types].xml': toFile(CONTENT_TYPES),
    '_rels/.rels': toRelations([relation('r0', 'officeDocument', 'word/document.xml')]),
    'word/document.xml': toFile(
      `<w:document ${WORD} xmlns:r="${RELATIONS}"><w:body>${body}${PAPER}</w:body></w:document>`,
    ),
    'word/styles.xml': toFile(STYLES),
    'word/numbering.xml': numbering.toFile(),
    'word/_rels/document.xml.rels': toRelations(relations),
    ...media,
  });
}
