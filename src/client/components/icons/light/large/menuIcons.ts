import { drawing, line, lineIcon, place, rounded } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { bubble, circle, rect, rows } from '../../paths.ts';

const menuEntry = (glyph: string) => lineIcon(24, '#323B4A', glyph, 1.15);
const modalTool = (glyph: string) => lineIcon(32, '#48505E', glyph, 1.15);

/** Two squares, one over the other; the one that is meant is filled. */
const stack = (filled: string) =>
  drawing(24, '#323B4A', ...[line(glyphs.copies), rounded(filled)].map((shape) => place(shape, 12, 12, 1.15)));

export const menuIcons = {
  'context-menu-background': menuEntry(`${glyphs.square}M3 12l9-9M5 17l12-12M11 17l6-6`),
  'context-menu-board': menuEntry(rect(3, 3, 14, 14, 4)),
  'context-menu-color': menuEntry(
    'M10 2.75c3 3.4 5.25 6.2 5.25 9.25a5.25 5.25 0 0 1-10.5 0c0-3.05 2.25-5.85 5.25-9.25z',
  ),
  'context-menu-comment': menuEntry(bubble(2.75, 3.5, 14.5, 11, 2.5)),
  // Two squares, linked like rings.
  'context-menu-clone': menuEntry(rect(2.75, 2.75, 9.5, 9.5, 2) + rect(7.75, 7.75, 9.5, 9.5, 2)),
  'context-menu-connect': menuEntry('M4 16L16 4M9.5 4H16v6.5'),
  'context-menu-convert': menuEntry('M3.25 6.5h13.5M13.75 3.5l3 3-3 3M16.75 13.5H3.25M6.25 10.5l-3 3 3 3'),
  'context-menu-crop': menuEntry(glyphs.crop),
  'context-menu-document': menuEntry(glyphs.document),
  'context-menu-download': menuEntry(glyphs.download),
  'context-menu-keyboard': menuEntry(
    `${rect(2, 5, 16, 10, 2)}M5.5 8.5h.01M8.5 8.5h.01M11.5 8.5h.01M14.5 8.5h.01M6.5 12h7`,
  ),
  'context-menu-link': menuEntry(glyphs.link),
  'context-menu-open': menuEntry(glyphs.external),
  'context-menu-camera': menuEntry(glyphs.camera),
  'context-menu-card': menuEntry(glyphs.card + rows(5.5, 8.25, 3.5, [9, 6])),
  'context-menu-copy': menuEntry(glyphs.copy),
  'context-menu-cut': menuEntry(
    `${circle(5.25, 14.75, 2.5)}${circle(14.75, 14.75, 2.5)}M6.75 12.75l8-10M13.25 12.75l-8-10`,
  ),
  'context-menu-duplicate': menuEntry(glyphs.copies),
  'context-menu-group': menuEntry(glyphs.square + rows(3, 7.6, 4.8, [14, 14])),
  'context-menu-lock': menuEntry(glyphs.lock),
  'context-menu-order-back': stack(
    'M2.75 4.75a2 2 0 0 1 2-2h6a2 2 0 0 1 2 2v2.5h-3.5a2 2 0 0 0-2 2v3.5h-2.5a2 2 0 0 1-2-2z',
  ),
  'context-menu-order-front': stack(rect(7.25, 7.25, 10, 10, 2)),
  'context-menu-paste': menuEntry(glyphs.paste),
  'context-menu-redo': menuEntry(glyphs.redo),
  'context-menu-refresh': menuEntry(glyphs.refresh),
  'context-menu-remove': menuEntry(`${glyphs.square}M7.25 7.25l5.5 5.5M12.75 7.25l-5.5 5.5`),
  'context-menu-select-all': menuEntry(
    'M16.25 8.5V4.75a2 2 0 0 0-2-2h-9.5a2 2 0 0 0-2 2v9.5a2 2 0 0 0 2 2H8.5M10 10l8 3-3.5 1.5L13 18z',
  ),
  'context-menu-table': menuEntry(`${glyphs.card}M2 7.75h16M2 12h16M10 8v8`),
  'context-menu-task-list': menuEntry(`${glyphs.card}M6.75 10.25l2.25 2.25 4.25-5`),
  'context-menu-transfer': menuEntry(glyphs.personKey),
  'context-menu-trash': menuEntry(glyphs.bin),
  'context-menu-undo': menuEntry(glyphs.undo),
  'context-menu-upload': menuEntry(glyphs.upload),
  edit: menuEntry(glyphs.pencil),
  unlock: menuEntry(glyphs.unlock),
  'modal-toolbar-crop': modalTool(glyphs.crop),
  'modal-toolbar-download': modalTool(glyphs.download),
  'modal-toolbar-draw': modalTool(glyphs.pencilLine),
  'modal-toolbar-open-new-tab': modalTool(glyphs.external),
  'modal-toolbar-rotate': modalTool(glyphs.turnLeft),
};
