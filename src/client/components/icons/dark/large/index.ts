/*
 * Builds the large dark set by repainting the drawings of the large light one, so both themes
 * share their shapes. The parts are spread into one object, where a later entry replaces an
 * earlier one of the same name. Each repaint starts from the light drawing and not from the
 * earlier dark entry, so the paints of an exception must be complete: "toolbar-add-row" gets
 * SOFT_TOOL, which contains all of TOOL. A name that is absent here is looked up in the light
 * sets.
 */
import { type Drawing, line, type Repaint, repainted, repaintedFrom, resized } from '../../drawing.ts';
import type { IconName } from '../../iconSets.ts';
import { PLAY_DISC } from '../../light/large/elementIcons.ts';
import { lightLargeIcons as light } from '../../light/large/index.ts';
import { circle } from '../../paths.ts';
import { BIN, COMMENT, MEDIA_CARD, PAPER, SOFT_TOOL, TABLE, TOOL } from '../darkPaints.ts';

/**
 * The cast holds because `IconName` is defined as the keys of this very object.
 */
const NAMES = Object.keys(light) as IconName[];

/**
 * Empty paints keep the light colours, yet the entry still matters: a dark chain reaches this set
 * before any light one, so "pointer" is taken from here even if a smaller light set has it.
 */
const dark = (paints: Repaint, ...names: IconName[]) => repaintedFrom(light, paints, names);
/**
 * Matches the start of the name, so "toolbar-" leaves out "mobile-toolbar-help". A light icon
 * added under a listed prefix joins the dark set by itself; a prefix that fits nothing adds
 * nothing.
 */
const family = (prefix: string) => NAMES.filter((name) => name.startsWith(prefix));

/**
 * Each colour is looked up once, so swaps do not chain: "#323B4A" becomes "#FFF" and is not
 * carried on to "#4D4D4D". This also lets two colours trade places, as in the paints of the mini
 * colour swatch.
 */
const MINI: Repaint = { '#CCC': 'gray', '#FFF': '#4D4D4D', '#323B4A': '#FFF', '#E6E6E6': '#666', '#D1D3D6': '#1A1A1A' };
/**
 * The ink has to be named on its own, as `repainted` does not look it up among the other colours:
 * under MINI a drawing with the ink "#323B4A" keeps it.
 */
const MINI_TEXT: Repaint = { ...MINI, ink: '#E6E6E6' };
const RIM: Repaint = { '#FFF': '#4D4D4D' };

/** The ink disc of the mark would be lost on a dark ground without a ring. */
function ringed(logo: Drawing): Drawing {
  // Takes the logo to be as high as it is wide. For a width of 32 the ring has a radius of 15.25,
  // and its 1.5 px line runs from 14.5 to 16, flush with the edge and not cut off by the box.
  const radius = (logo.width ?? 0) / 2;
  // Copies the drawing, because the light set still uses the original. The ring comes last, so it
  // is painted over the other shapes.
  return { ...logo, shapes: [...logo.shapes, line(circle(radius, radius, radius - 0.75), 1.5, { opacity: 0.24 })] };
}

// A family is painted as a whole first; a later line holds for the members that differ.
export const darkLargeIcons = {
  ...dark(TOOL, ...family('toolbar-'), ...family('align-'), ...family('distribute-')),
  ...dark(SOFT_TOOL, 'toolbar-add-row', 'toolbar-image', 'toolbar-lock', 'toolbar-upload'),
  ...dark({ ...SOFT_TOOL, '#DBDCDE': '#FFFFFF1A' }, 'toolbar-card-view'),
  ...dark({ ...TOOL, '#DCFF7F': '#4A5E17' }, 'toolbar-highlight'),
  ...dark({ ...TOOL, ink: '#FFF' }, 'toolbar-title'),
  ...dark({ ink: 'gray' }, 'toolbar-dismiss', 'content-empty', 'drawing-empty-placeholder', 'image-missing'),
  ...dark(BIN, ...family('toolbar-trash')),

  ...dark({}, 'element-board', 'element-folder', 'icon-arrow', 'pointer'),
  ...dark(
    PAPER,
    'element-card',
    'element-color-swatch',
    'element-column',
    'element-document',
    'element-header',
    'element-line',
    'element-link',
    'element-sketch',
    'element-task-list',
  ),
  ...dark(TABLE, 'element-table'),
  ...dark(COMMENT, 'element-comment-thread'),
  ...dark(MEDIA_CARD, 'element-audio', 'element-map'),
  ...dark({ ...MEDIA_CARD, ink: '#1A1A1A', [PLAY_DISC]: '#E6E6E6' }, 'element-video'),

  ...dark(MINI_TEXT, ...family('element-mini-')),
  ...dark(MINI, ...family('element-mini-board'), ...family('element-mini-image')),
  ...dark({ ...MINI_TEXT, '#CCC': '#999' }, ...family('element-mini-card')),
  ...dark({ ...MINI, ink: '#97B1FB', '#D5DFFD': '#5F6672' }, ...family('element-mini-comment-thread')),
  ...dark(
    { ...MINI, '#1E7D9F': '#16A0E5', '#16A0E5': '#0E84BF', '#D6223E': '#F02848', '#F02848': '#D6223E' },
    ...family('element-mini-color-swatch'),
  ),

  ...dark(RIM, 'notification-board', 'notification-color_swatch'),
  ...dark({ ...RIM, ink: '#FF8A8A' }, 'notification-unshare'),
  ...dark(
    { ink: '#E6E6E6', '#CCC': '#4D4D4D', '#FFF': '#666', '#D1D3D6': '#4D4D4D' },
    'notification-card',
    'notification-column',
    'notification-document',
    'notification-sketch',
    'notification-task',
  ),
  ...dark(
    { ink: '#5882F8', '#C1D0FC': '#4D4D4D', '#EAEFFE': '#323B4A' },
    'notification-comment',
    'notification-mention',
  ),
  ...dark(
    { ...RIM, ink: '#CCC' },
    'notification-file',
    'notification-image',
    'notification-line',
    'notification-link',
    'notification-reaction',
    'notification-reminder-clock',
  ),
  ...dark({ ...RIM, '#5F6672': '#333' }, 'notification-share'),
  ...dark(MINI, 'notification-table'),
  ...dark(
    { ...RIM, ink: '#4D4D4D', '#A3A7AE': '#999' },
    'notification-task-checked',
    'notification-task-update',
    'notification-viewed',
  ),

  ...dark(
    { ink: '#E8E9EB' },
    'board-access-denied',
    'board-password-protected',
    'board-published',
    'board-shared-users',
  ),
  'clone-outlined': repainted(resized(light['clone-outlined'], 20, 20 / 16), { ink: '#1A1A1A', '#1B2536': '#E8E9EB' }),
  ...dark({ ink: '#333', '#1B2536': '#FFF' }, 'quorvine-logo-small'),
  'quorvine-logo-medium': ringed(light['quorvine-logo-medium']),
  'quorvine-logo-large': ringed(light['quorvine-logo-large']),
  ...dark({ ink: '#F2F2F2', '#D8D8D8': '#666' }, ...family('button-toggle-')),
  ...dark({ ink: '#CCC', '#E8E9EB': '#4D4D4D' }, 'gesture-cut', 'share'),

  ...dark({ ink: '#ABC0FB' }, ...family('ai-')),
  ...dark({ ink: '#F2F2F2' }, ...family('cell-type-'), 'plus'),
  ...dark(
    { ink: '#E6E6E6' },
    ...family('context-menu-'),
    ...family('drawing-editor-'),
    ...family('modal-toolbar-'),
    'block-style-tick',
    'chevron-left-large',
    'chevron-right',
    'clone',
    'column-collapse',
    'drawing-input-apple-pencil',
    'edit',
    'element-clone',
    'lock',
    'menu-down-arrow',
    'minus',
    'mobile-header-back-chevron',
    'mobile-toolbar-add-element',
    'mobile-toolbar-more',
    'payment-person',
    'save-workspace-arrow',
    'unlock',
  ),
  ...dark(
    { ink: '#B3B3B3' },
    'board-status-read-only',
    'embed',
    'media-player-pause',
    'media-player-play',
    'media-player-volume-loud',
    'media-player-volume-mute',
    'mobile-toolbar-login',
    'reaction-add',
    ...family('util-zoom-'),
  ),
  ...dark(
    { ink: '#999' },
    'clock',
    'column-expand',
    'dropdown-arrow',
    'link-audio-icon',
    'link-map-icon',
    'link-video-icon',
    'mobile-toolbar-notifications',
    'mobile-toolbar-present',
    'mobile-toolbar-search',
    'mobile-toolbar-trash',
    'reminder-bell',
  ),
  'mobile-toolbar-help': repainted(light['mobile-toolbar-support'], { ink: '#999' }),
};
