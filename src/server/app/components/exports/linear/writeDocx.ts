import { escape as escapeMarkup, range } from 'es-toolkit';
import { strToU8, type Zippable, zipSync } from 'fflate';
import {
  type Block,
  getBlockText,
  getMarkerText,
  MAX_HEADING_LEVEL,
  type Marker,
  type Run,
  type TextBlock,
  toPictureText,
} from './blocks.ts';
import { fitPicture, type Picture, type Pictures } from './pictures.ts';

const SCHEMAS = 'http://schemas.openxmlformats.org';
const RELATIONS = `${SCHEMAS}/officeDocument/2006/relationships`;
const WORD = `xmlns:w="${SCHEMAS}/wordprocessingml/2006/main"`;
const DRAWING = `${SCHEMAS}/drawingml/2006`;
const WORD_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml';

/** In points. Paragraphs are measured in twentieths of one, pictures in 12,700ths, type in halves. */
const TEXT_WIDTH = 450;
const INDENT = 18;
const HEADING_SIZES = [22, 16, 14, 12];

const RIGHT_TO_LEFT = /[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]/u;
/** The first letter gives a paragraph its direction. */
const startsFromRight = (text: string) => RIGHT_TO_LEFT.test(text.match(/\p{L}/u)?.[0] ?? '');

const SYMBOLS: Partial<Record<Marker, string>> = { bullet: '•', open: '☐', done: '☑' };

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
</Types>`;

const headingStyle = (index: number) => `<w:style w:type="paragraph" w:styleId="Heading${index + 1}">
<w:name w:val="heading ${index + 1}"/><w:qFormat/>
<w:pPr><w:keepNext/><w:spacing w:before="240"/><w:outlineLvl w:val="${index}"/></w:pPr>
<w:rPr><w:b/><w:sz w:val="${2 * (HEADING_SIZES[index] ?? 11)}"/></w:rPr></w:style>`;

const STYLES = `<w:styles ${WORD}><w:docDefaults>
<w:rPrDefault><w:rPr><w:rFonts w:ascii="Calibri" w:hAnsi="Calibri"/><w:sz w:val="22"/></w:rPr></w:rPrDefault>
<w:pPrDefault><w:pPr><w:spacing w:after="120"/></w:pPr></w:pPrDefault>
</w:docDefaults>${range(MAX_HEADING_LEVEL).map(headingStyle).join('')}</w:styles>`;

function writeRun({ text, bold, italic, underline, strike, code, href }: Run) {
  const style = [
    code && '<w:rFonts w:ascii="Courier New" w:hAnsi="Courier New"/>',
    bold && '<w:b/>',
    italic && '<w:i/>',
    strike && '<w:strike/>',
    href && '<w:color w:val="2149C4"/>',
    (underline || href) && '<w:u w:val="single"/>',
    RIGHT_TO_LEFT.test(text) && '<w:rtl/>',
  ];
  const lines = escapeXml(text)
    .split('\n')
    .map((line) => `<w:t xml:space="preserve">${line}</w:t>`);
  return `<w:r><w:rPr>${style.filter(Boolean).join('')}</w:rPr>${lines.join('<w:br/>')}</w:r>`;
}

function writeTable(rows: string[][]) {
  const borders = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV'].map(
    (side) => `<w:${side} w:val="single" w:sz="4" w:color="C9CDD3"/>`,
  );
  const columns = rows[0]?.length ?? 1;
  const grid = `<w:gridCol w:w="${Math.round((20 * TEXT_WIDTH) / columns)}"/>`.repeat(columns);
  const body = rows.map(
    (row) => `<w:tr>${row.map((text) => `<w:tc><w:p>${writeRun({ text })}</w:p></w:tc>`).join('')}</w:tr>`,
  );
  // Without a paragraph between them, two tables would merge.
  return `<w:tbl><w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblBorders>${borders.join('')}</w:tblBorders></w:tblPr>
<w:tblGrid>${grid}</w:tblGrid>${body.join('')}</w:tbl><w:p/>`;
}

function writePicture(picture: Picture, number: number) {
  const { width, height } = fitPicture(picture, TEXT_WIDTH, TEXT_WIDTH);
  const extent = `cx="${Math.round(width * 12_700)}" cy="${Math.round(height * 12_700)}"`;
  const name = `id="${number}" name="Image ${number}"`;
  return `<w:p><w:r><w:drawing><wp:inline xmlns:wp="${DRAWING}/wordprocessingDrawing"><wp:extent ${extent}/><wp:docPr ${name}/>
<a:graphic xmlns:a="${DRAWING}/main"><a:graphicData uri="${DRAWING}/picture"><pic:pic xmlns:pic="${DRAWING}/picture">
<pic:nvPicPr><pic:cNvPr ${name}/><pic:cNvPicPr/></pic:nvPicPr>
<pic:blipFill><a:blip r:embed="r${number}"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill>
<pic:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${extent}/></a:xfrm><a:prstGeom prst="rect"/></pic:spPr>
</pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>`;
}

export function writeDocx(blocks: Block[], pictures: Pictures) {
  const relations = [relation('r0', 'styles', 'styles.xml')];
  const media: Zippable = {};
  const relate = (type: string, target: string) => relations.push(relation(`r${relations.length}`, type, target)) - 1;

  const writeLinkedRun = (run: Run) =>
    run.href ? `<w:hyperlink r:id="r${relate('hyperlink', run.href)}">${writeRun(run)}</w:hyperlink>` : writeRun(run);

  function writeParagraph(block: TextBlock) {
    const { runs, headingLevel, isCode, isQuote, depth = 0, marker } = block;
    const style = headingLevel ? `<w:pStyle w:val="Heading${headingLevel}"/>` : '';
    const direction = startsFromRight(getBlockText(block)) ? '<w:bidi/>' : '';
    const indent = `<w:ind w:left="${20 * INDENT * (depth + Number(!!isQuote))}" w:hanging="${marker === undefined ? 0 : 20 * INDENT}"/>`;
    const start =
      marker === undefined ? '' : `${writeRun({ text: SYMBOLS[marker] ?? getMarkerText(marker) })}<w:r><w:tab/></w:r>`;
    const text = runs.map((run) => writeLinkedRun({ ...run, code: run.code || isCode }));
    return `<w:p><w:pPr>${style}${direction}${indent}</w:pPr>${start}${text.join('')}</w:p>`;
  }

  function writeBlock(block: Block) {
    if (block.type === 'text') return writeParagraph(block);
    if (block.type === 'table') return writeTable(block.rows);
    const picture = pictures.get(block);
    if (!picture) return writeParagraph(toPictureText(block));

    const path = `media/${relations.length}.jpg`;
    media[`word/${path}`] = [picture.data, { level: 0 }];
    return writePicture(picture, relate('image', path));
  }

  const body = blocks.map(writeBlock).join('\n') || '<w:p/>';
  return zipSync({
    '[Content_Types].xml': toFile(CONTENT_TYPES),
    '_rels/.rels': toRelations([relation('r0', 'officeDocument', 'word/document.xml')]),
    'word/document.xml': toFile(`<w:document ${WORD} xmlns:r="${RELATIONS}"><w:body>${body}</w:body></w:document>`),
    'word/styles.xml': toFile(STYLES),
    'word/_rels/document.xml.rels': toRelations(relations),
    ...media,
  });
}
