import { drawing, INK, line, lineIcon, place, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { getLogoPath, LOGO_FILL } from '../../logoUtils.ts';
import { circle, dot, rect, rows } from '../../paths.ts';

const GREY = '#8D929A';

const headerButton = (glyph: string) => lineIcon(24, GREY, glyph);
const mobileButton = (glyph: string, ink = GREY) => lineIcon(26, ink, glyph, 1.2);

const logo = (size: number, disc: string, strokeWidth: number) =>
  drawing(
    size,
    '#FFF',
    solid(circle(size / 2, size / 2, size / 2), disc),
    line(getLogoPath(size, strokeWidth, size / 2), strokeWidth),
  );

export const navigationIcons = {
  'header-editable-link': lineIcon(16, GREY, glyphs.globe, 0.85, 1),
  'header-published-link': drawing(
    [18, 11],
    GREY,
    solid(`M0 5.5C2 2 5.2 0 9 0s7 2 9 5.5C16 9 12.8 11 9 11S2 9 0 5.5z${circle(9, 5.5, 3)}${circle(9, 5.5, 1.5)}`),
  ),
  'menu-down-arrow': drawing(16, '#323B4A', line('M5 6.75l3 3 3-3')),
  'menu-ellipsis': drawing(24, GREY, solid([6, 12, 18].map((x) => circle(x, 12, 1.5)).join(''))),
  'mobile-header-back-chevron': drawing(24, '#48505E', line('M15 5l-7 7 7 7')),
  'mobile-toolbar-add-element': lineIcon(24, '#323B4A', glyphs.plus, 1.2),
  'mobile-toolbar-login': mobileButton(
    'M11.75 2.75h3.5a2 2 0 0 1 2 2v10.5a2 2 0 0 1-2 2h-3.5M2.75 10H12M8.5 6.25 12.25 10 8.5 13.75',
    '#5F6672',
  ),
  'mobile-toolbar-more': lineIcon(24, '#323B4A', glyphs.ellipsis, 1.2),
  'mobile-toolbar-notifications': mobileButton(glyphs.bell),
  'mobile-toolbar-present': mobileButton(`${rect(1.75, 3.25, 16.5, 10.5, 2)}M10 13.75v3M6.75 17.25h6.5`),
  'mobile-toolbar-report-content': mobileButton(glyphs.flag),
  'mobile-toolbar-search': mobileButton(glyphs.search),
  'mobile-toolbar-settings': mobileButton(glyphs.gear),
  'mobile-toolbar-support': mobileButton(glyphs.help),
  'mobile-toolbar-trash': mobileButton(glyphs.bin),
  'more-ellipsis': drawing([16, 4], '#B5B5B5', solid(circle(2, 2, 2) + circle(8, 2, 2) + circle(14, 2, 2))),
  'nav-archive': headerButton('M2.75 3.75h14.5v3.5H2.75zM4 7.25v7a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2v-7M8 10.5h4'),
  'nav-create': lineIcon([22, 21], '#979797', `${glyphs.square}M10 6.75v6.5M6.75 10h6.5`),
  'nav-help': headerButton(glyphs.help),
  'nav-notifications': headerButton(glyphs.bell),
  'nav-quick-notes': headerButton(
    `M17.25 12V4.75a2 2 0 0 0-2-2H4.75a2 2 0 0 0-2 2v10.5a2 2 0 0 0 2 2H12zM17 11.75h-5.25V17${rows(6.25, 6.75, 3.5, [7.5, 2.5])}`,
  ),
  'nav-redo': lineIcon([18, 19], GREY, glyphs.redo),
  'nav-search': headerButton(glyphs.search),
  'nav-settings': headerButton(glyphs.gear),
  'nav-shared': headerButton(glyphs.personAdd),
  'nav-undo': lineIcon([18, 19], GREY, glyphs.undo),
  'quorvine-logo-large': logo(120, LOGO_FILL, 6.667),
  'quorvine-logo-medium': logo(54, LOGO_FILL, 3),
  'quorvine-logo-small': logo(18, '#1B2536', 1.5),
  'save-workspace-arrow': drawing(
    16,
    '#323B4A',
    solid('M10 2l5 4.25-5 4.25z', INK, { className: 'color-fill' }),
    line('M2.25 13.25v-2a5 5 0 0 1 5-5H10', 1.5, { className: 'color-stroke' }),
  ),
  share: drawing(
    24,
    '#5F6672',
    solid(circle(12, 12, 12), '#E8E9EB', { className: 'tile' }),
    place(line(glyphs.personAdd, 1.25), 12, 11.5, 0.78),
  ),
  'user-guest': lineIcon([16, 19], '#929292', glyphs.person),
  'util-zoom-to-actual': lineIcon(
    24,
    '#666D7A',
    `M2.75 6.5l2.5-1.75v10.5M13.75 6.5l2.5-1.75v10.5${dot(10, 8)}${dot(10, 13)}`,
  ),
  'util-zoom-to-fit': lineIcon(
    24,
    '#666D7A',
    `M2.75 6.75v-2a2 2 0 0 1 2-2h2M13.25 2.75h2a2 2 0 0 1 2 2v2M17.25 13.25v2a2 2 0 0 1-2 2h-2M6.75 17.25h-2a2 2 0 0 1-2-2v-2${rect(6.75, 7.25, 6.5, 5.5, 1)}`,
  ),
};
