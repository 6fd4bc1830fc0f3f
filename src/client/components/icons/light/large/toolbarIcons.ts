import { drawing, line, lineIcon, place, rounded, type Shape, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { circle, dot, rect, rows } from '../../paths.ts';

/** The colours of tile and glyph. Icon.scss lays those of the surface over them. */
type ToolPaints = readonly [tile: string, ink: string];

const NAVY: ToolPaints = ['#1B2536', '#48505E'];
const NAVY_DEEP: ToolPaints = ['#1B2536', '#323B4A'];
const GREY: ToolPaints = ['#DBDCDE', '#323B4A'];
const PALE: ToolPaints = ['#EBEDEE', '#323B4A'];
const PALE_SOFT: ToolPaints = ['#EBEDEE', '#48505E'];

function sizedTool(width: number, height: number, [tile, ink]: ToolPaints, ...glyph: (string | Shape)[]) {
  const scale = width > 32 ? width / 32 : 1;
  return drawing(
    [width, height],
    ink,
    solid(rect(0, 0, width, height, 4), tile, { className: 'tile' }),
    ...glyph.map((part) => place(typeof part === 'string' ? line(part) : part, width / 2, height / 2, scale)),
  );
}

const tool = (paints: ToolPaints, ...glyph: (string | Shape)[]) => sizedTool(32, 32, paints, ...glyph);

/** A tile that is cut in two at `y`: a strip for a label, and the thing that it labels. */
const labelTool = (y: number, ...glyph: Shape[]) =>
  drawing(
    32,
    '#48505E',
    solid(rect(0, 0, 32, y, [4, 0]) + rect(0, y + 1, 32, 31 - y, [0, 4]), '#1B2536', {
      className: 'background decoration',
    }),
    ...glyph,
  );

const BIN_BODY = 'M8 11.25l1.1 14.15a2 2 0 0 0 2 1.85h9.8a2 2 0 0 0 2-1.85L24 11.25';

const bin = (...top: Shape[]) =>
  drawing(
    32,
    '#48505E',
    solid(BIN_BODY, '#BBBEC3', { className: 'background' }),
    ...top,
    line(`${BIN_BODY}M5.75 11.25h20.5M13.75 15.75v7M18.25 15.75v7`),
  );

const block = (x: number, y: number, width: number, height: number) => rect(x, y, width, height, 0.5);
const faint = (d: string) => line(d, 1.5, { opacity: 0.3 });
const slant = (strokeWidth: number, strokeDasharray?: string) => line('M4 16 16 4', strokeWidth, { strokeDasharray });
const level = (strokeWidth: number) => line(strokeWidth % 2 ? 'M3 10.5h14' : 'M3 10h14', strokeWidth);

const alignLeft = `M2.75 2.75v14.5${block(6.75, 3.75, 6.5, 4.5)}${block(6.75, 11.75, 10.5, 4.5)}`;
const distribute = `M2.75 2.75v14.5M17.25 2.75v14.5${block(7.25, 5.25, 5.5, 9.5)}`;
const centredText = 'M2.75 4.25h14.5M5.75 8.25h8.5M2.75 12.25h14.5M5.75 16.25h8.5';
const listLines = rows(7.75, 4.75, 5.25, [9.5, 9.5, 9.5]);
const indentLines = `M2.75 4.25h14.5M2.75 16.25h14.5${rows(9.75, 8.25, 4, [7.5, 7.5])}`;
const connectedEnds = circle(4.75, 15.25, 2) + circle(15.25, 4.75, 2);

export const toolbarIcons = {
  'align-bottom': tool(GREY, `M2.75 17.25h14.5${block(3.75, 6.75, 4.5, 6.5)}${block(11.75, 2.75, 4.5, 10.5)}`),
  'align-center-horiz': tool(
    GREY,
    `M10 1.75v2M10 8.25v3.5M10 16.25v2${block(5.75, 3.75, 8.5, 4.5)}${block(3.25, 11.75, 13.5, 4.5)}`,
  ),
  'align-center-vert': tool(
    GREY,
    `M1.75 10h2M8.25 10h3.5M16.25 10h2${block(3.75, 3.25, 4.5, 13.5)}${block(11.75, 5.75, 4.5, 8.5)}`,
  ),
  'align-left': tool(GREY, alignLeft),
  'align-right': tool(GREY, `M17.25 2.75v14.5${block(6.75, 3.75, 6.5, 4.5)}${block(2.75, 11.75, 10.5, 4.5)}`),
  'align-top': tool(GREY, `M2.75 2.75h14.5${block(3.75, 6.75, 4.5, 10.5)}${block(11.75, 6.75, 4.5, 6.5)}`),
  'distribute-horizontally': tool(GREY, distribute),
  'distribute-vertically': tool(GREY, `M2.75 2.75h14.5M2.75 17.25h14.5${block(5.25, 7.25, 9.5, 5.5)}`),
  'toolbar-add-column': tool(
    NAVY,
    faint(`${rect(1.75, 2.75, 6.5, 14.5, 1)}M2 7.6h6M2 12.4h6`),
    'M14.75 6.5v7M11.25 10h7',
  ),
  'toolbar-add-row': tool(NAVY, faint(`${rect(2.75, 1.75, 14.5, 6.5, 1)}M7.6 2v6M12.4 2v6`), 'M10 11.25v7M6.5 14.75h7'),
  'toolbar-align-bottom': tool(NAVY, 'M3.75 16.75h12.5M10 3.25V13M6.75 10 10 13.25 13.25 10'),
  'toolbar-align-center': tool(NAVY, centredText),
  'toolbar-align-justified': tool(NAVY, rows(2.75, 4.25, 4, [14.5, 14.5, 14.5, 14.5])),
  'toolbar-align-left': tool(NAVY, rows(2.75, 4.25, 4, [14.5, 8.5, 14.5, 8.5])),
  'toolbar-align-middle': tool(NAVY, 'M3.75 10h12.5M10 1.75v5M7.5 4.5 10 7l2.5-2.5M10 18.25v-5M7.5 15.5 10 13l2.5 2.5'),
  'toolbar-align-right': tool(NAVY, rows(17.25, 4.25, 4, [-14.5, -8.5, -14.5, -8.5])),
  'toolbar-align-top': tool(NAVY, 'M3.75 3.25h12.5M10 16.75V7M6.75 10 10 6.75 13.25 10'),
  'toolbar-alignment': tool(GREY, alignLeft),
  'toolbar-arrow-left': tool(GREY, glyphs.arrowLeft),
  'toolbar-arrow-right': tool(GREY, glyphs.arrowRight),
  'toolbar-assign': tool(GREY, glyphs.personAdd),
  'toolbar-autoplay': tool(NAVY, glyphs.refresh, rounded('M8.5 7.75 12.25 10 8.5 12.25z')),
  'toolbar-bold': tool(PALE, line('M6 4v12h5.25a3.2 3.2 0 0 0 0-6.4H6h4.5a2.8 2.8 0 0 0 0-5.6z', 2)),
  'toolbar-camera': sizedTool(40, 40, PALE_SOFT, glyphs.camera),
  'toolbar-caption': labelTool(20, place(line(glyphs.image), 16, 10.5, 0.8), line('M6.75 26.25h18.5')),
  'toolbar-card-view': tool(['#DBDCDE', '#48505E'], glyphs.card + rows(5.5, 8.25, 3.5, [9, 6])),
  'toolbar-cell-type': tool(NAVY, `${glyphs.square}M7.25 6.75h5.5M10 6.75v6.5`),
  'toolbar-center-text': tool(PALE_SOFT, centredText),
  'toolbar-code': tool(PALE, glyphs.code),
  'toolbar-collapse': tool(NAVY, 'M17 3l-5 5M11.75 3.75v4.5h4.5M3 17l5-5M3.75 11.75h4.5v4.5'),
  'toolbar-color-mode-background': drawing(
    [20, 16],
    undefined,
    solid(rect(0, 0, 20, 16, 2), '#BBBEC3', { className: 'fill' }),
  ),
  'toolbar-color-mode-bar': drawing(
    [20, 16],
    undefined,
    solid(rect(0, 0, 20, 16, 2) + rect(1, 4, 18, 11, [0, 1]), '#BBBEC3', { className: 'fill' }),
  ),
  'toolbar-connect': tool(NAVY, `${connectedEnds}M6.25 13.75l7.5-7.5`),
  'toolbar-context-menu': sizedTool(40, 40, NAVY, glyphs.ellipsis),
  'toolbar-disconnect': tool(
    NAVY,
    `${connectedEnds}M6.25 13.75l1.5-1.5M12.25 7.75l1.5-1.5`,
    line('M6.5 6.5l7 7', 1, { strokeDasharray: '2,2' }),
  ),
  'toolbar-dismiss': lineIcon(16, '#5F6672', glyphs.arrowLeft),
  'toolbar-distribute': tool(GREY, distribute),
  'toolbar-draw': tool(NAVY, glyphs.pencilLine),
  'toolbar-due-date': tool(GREY, glyphs.calendar),
  'toolbar-formula': tool(NAVY, 'M14.75 6V3.75h-9.5L10.5 10l-5.25 6.25h9.5V14'),
  'toolbar-h1': tool(PALE, 'M2.75 4.75v10.5M10.25 4.75v10.5M2.75 10h7.5M14 9.75l2.25-1.5v7'),
  'toolbar-highlight': tool(
    PALE,
    solid(rect(1, 1, 18, 18, 2), '#DCFF7F', { className: 'decoration' }),
    'M5.5 15.25 10 4.75l4.5 10.5M7 12h6',
  ),
  'toolbar-hyperlink': tool(PALE, glyphs.link),
  'toolbar-image': tool(NAVY, glyphs.image),
  'toolbar-image-edit': tool(NAVY, glyphs.crop),
  'toolbar-image-preview': tool(
    GREY,
    `${rect(2.75, 2.75, 14.5, 10.5, 2)}M3.5 12l3.75-4 3.25 3.25 2-2 3.75 3.5M2.75 17.25h10`,
  ),
  'toolbar-indent': tool(PALE_SOFT, `${indentLines}M3.25 7.75l2.5 2.5-2.5 2.5`),
  'toolbar-italic': tool(PALE, 'M8.25 3.75h6.5M5.25 16.25h6.5M11.75 3.75l-3.5 12.5'),
  'toolbar-line-label': tool(NAVY_DEEP, `M0.5 10h2M17.5 10h2M6 14.75l4-9.5 4 9.5M7.5 11.75h5`),
  'toolbar-line-style-dash': tool(NAVY, slant(2, '3 4')),
  'toolbar-line-style-dot': tool(NAVY, slant(2, '0 4')),
  'toolbar-line-style-solid': tool(NAVY, slant(2)),
  'toolbar-line-weight': tool(NAVY, line('M2.5 4.5h15', 1), line('M3 9h14', 2), line('M3.5 14.5h13', 3)),
  'toolbar-line-weight-1-px': tool(NAVY, level(1)),
  'toolbar-line-weight-2-px': tool(NAVY, level(2)),
  'toolbar-line-weight-4-px': tool(NAVY, level(4)),
  'toolbar-list': tool(PALE, listLines + dot(3.5, 4.75) + dot(3.5, 10) + dot(3.5, 15.25)),
  'toolbar-lock': tool(NAVY, glyphs.lock),
  'toolbar-longform': tool(NAVY, glyphs.document),
  'toolbar-loop': tool(
    PALE_SOFT,
    'M2.75 10V8.75a3 3 0 0 1 3-3H17M14.25 2.75l3 3-3 3M17.25 10v1.25a3 3 0 0 1-3 3H3M5.75 11.25l-3 3 3 3',
  ),
  'toolbar-media-preview': tool(GREY, glyphs.card, rounded('M8.5 7.75 12.25 10 8.5 12.25z')),
  'toolbar-more': sizedTool(32, 16, ['#E3E4E6', '#323B4A'], glyphs.ellipsis),
  'toolbar-numlist': tool(
    PALE,
    rows(8.75, 4.75, 5.25, [8.5, 8.5, 8.5]),
    line('M2.75 4l1.5-1v5M2.5 12.75c.4-1.5 3-1.4 3 .25 0 1.1-1.5 2-3 3.5h3.25', 1.25),
  ),
  'toolbar-quote': tool(
    PALE,
    [3.25, 11.75]
      .map((x) => `M${x + 5} 10.25h-4a1 1 0 0 1-1-1v-3.5a1 1 0 0 1 1-1h3a1 1 0 0 1 1 1v5c0 2.5-1.25 4-3.75 4.5`)
      .join(''),
  ),
  'toolbar-open': tool(NAVY, glyphs.external),
  'toolbar-reaction': tool(NAVY, glyphs.smile),
  'toolbar-select-more': tool(NAVY, `${glyphs.square}M7 10l2.25 2.25L13.25 8`),
  'toolbar-strikethrough': tool(
    ['#EBEDEE', '#1B2536'],
    'M2.75 10h14.5M13.75 6c-.4-1.5-1.75-2.25-3.75-2.25-2.25 0-3.75 1.1-3.75 2.75 0 .4.1.7.25 1M14 12.75c.3 2.2-1.4 3.5-4 3.5-2.25 0-3.75-.9-4.25-2.5',
  ),
  'toolbar-text-color': drawing(
    [22, 18],
    '#323B4A',
    solid(rect(0, 0, 22, 18, 3), '#DCDDDF', { className: 'background' }),
    line('M7 13.75l4-9.5 4 9.5M8.5 10.75h5', 1.5, { className: 'text' }),
  ),
  'toolbar-title': labelTool(
    11,
    line('M6.75 5.75h18.5', 1.5, { className: 'path' }),
    faint(rows(6.75, 17.75, 4, [18.5, 18.5, 11])),
  ),
  'toolbar-transparent': tool(GREY, glyphs.square, line('M3 10l7-7M3.75 16.25l12.5-12.5M10 17l7-7', 1)),
  'toolbar-trash': bin(
    line('M9.5 11 10.75 4.5l7 1.5-1 5', 1.5, { fill: '#FEFEFE' }),
    line('M14 11.25l6.5-5.5 3 5.5', 1.5, { fill: '#FFF' }),
  ),
  'toolbar-trash-empty': bin(line('M12.75 11V8.75a1.5 1.5 0 0 1 1.5-1.5h3.5a1.5 1.5 0 0 1 1.5 1.5V11')),
  'toolbar-unindent': tool(PALE_SOFT, `${indentLines}M5.75 7.75l-2.5 2.5 2.5 2.5`),
  'toolbar-upload': tool(NAVY_DEEP, glyphs.upload),
};
