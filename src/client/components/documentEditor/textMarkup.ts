// The one statement of how nodes and marks are drawn. The editor's schema and the static renderer both read it,
// which is why a text does not move when its editor comes or goes.
import {
  type JsonMarkAttrs,
  JsonMarkType,
  type JsonNodeAttrs,
  type JsonNodeType,
  VALID_QUORVINE_HIGHLIGHT_COLORS,
  VALID_QUORVINE_TEXT_COLORS,
} from '#common/documentEditor/jsonContent.ts';
import { toSafeLinkUrl } from './linkUrls.ts';

type MarkupAttributes = Record<string, string | undefined>;

/** Marks the place in the markup where the content goes. */
export const HOLE = 0;

export type Markup = readonly [tag: string, attributes: MarkupAttributes, ...children: (Markup | string | 0)[]];

export const TEXT_ROOT_CLASS = 'tiptap ProseMirror';
export const CHECKBOX_SELECTOR = 'li > .Checkbox';

export const LINK_ATTRIBUTES = { target: '_blank', rel: 'noopener noreferrer nofollow' };

/** Marks under which an address is not shown as a link. */
export const AUTOLINK_EXCLUDED_MARKS: readonly string[] = [
  JsonMarkType.link,
  JsonMarkType.code,
  JsonMarkType.textMention,
];

export const toTextColor = (color: unknown) => VALID_QUORVINE_TEXT_COLORS.find((name) => name === color);
export const toHighlightColor = (color: unknown) => VALID_QUORVINE_HIGHLIGHT_COLORS.find((name) => name === color);

// A draggable link would take the drag away from its element.
const getLinkAttributes = (href: unknown) => ({ href: toSafeLinkUrl(href), ...LINK_ATTRIBUTES, draggable: 'false' });

export const getAutolinkAttributes = (text: string) => ({ class: 'autolink', ...getLinkAttributes(text) });

export const getPlaceholderAttributes = (placeholder: string) => ({
  class: 'is-editor-empty',
  'data-placeholder': placeholder,
});

const align = ({ textAlign }: JsonNodeAttrs): MarkupAttributes =>
  textAlign === 'center' || textAlign === 'right' ? { style: `text-align: ${textAlign};` } : {};

const numberFrom = (start = 1): MarkupAttributes =>
  Number.isInteger(start) && start !== 1 ? { start: `${start}`, style: `--list-start: ${start - 1};` } : {};

/** The bullet, the box or the bar stands where the line begins: on the right of an Arabic one. */
const TOWARDS_TEXT = { dir: 'auto' };

const checkbox = (checked: boolean): Markup => [
  'div',
  {
    class: checked ? 'Checkbox checked' : 'Checkbox',
    contenteditable: 'false',
    role: 'checkbox',
    'aria-checked': `${checked}`,
  },
];

export const NODE_MARKUP = {
  paragraph: (attrs) => ['p', align(attrs), HOLE],
  heading: (attrs) => [attrs.level === 2 ? 'h2' : 'h1', align(attrs), HOLE],
  smallText: (attrs) => ['p', { class: 'small-text', ...align(attrs) }, ['small', {}, HOLE]],
  blockquote: () => ['blockquote', TOWARDS_TEXT, HOLE],
  codeBlock: ({ language }) => [
    'pre',
    {},
    [
      'code',
      { class: /^[\w+#-]+$/.test(language ?? '') ? `language-${language}` : undefined },
      ['span', { class: 'code-content' }, HOLE],
    ],
  ],
  bulletList: () => ['ul', { class: 'list-el' }, HOLE],
  orderedList: ({ start }) => ['ol', { class: 'list-el', ...numberFrom(start) }, HOLE],
  listItem: () => ['li', TOWARDS_TEXT, HOLE],
  taskList: () => ['ul', { 'data-type': 'taskList' }, HOLE],
  taskItem: ({ checked }) => [
    'li',
    { 'data-type': 'taskItem', 'data-checked': `${!!checked}`, ...TOWARDS_TEXT },
    checkbox(!!checked),
    ['div', { class: 'task-item-content' }, HOLE],
  ],
  hardBreak: () => ['br', {}],
  mention: ({ label = '' }) => ['span', { class: 'MentionEntity', contenteditable: 'false' }, `@${label}`],
} satisfies Record<Exclude<JsonNodeType, 'doc' | 'text'>, (attrs: JsonNodeAttrs) => Markup>;

/** From the outermost mark to the innermost, as in the editor's schema. */
export const MARK_MARKUP = {
  code: () => ['code', {}, HOLE],
  link: ({ href }) => ['a', getLinkAttributes(href), HOLE],
  strike: () => ['s', {}, HOLE],
  bold: () => ['strong', {}, HOLE],
  italic: () => ['em', {}, HOLE],
  underline: () => ['u', {}, HOLE],
  textStyle: (attrs) => {
    const color = toTextColor(attrs.color);
    return ['span', { 'data-color': color, style: color && `color: ${color};` }, HOLE];
  },
  highlight: ({ color }) => ['mark', { 'data-color': toHighlightColor(color) }, HOLE],
  textMention: ({ originalText = '', userId = '', mentionKey = '' }) => [
    'span',
    { class: 'MentionEntity', 'data-original-text': originalText, 'data-id': userId, 'data-mention-key': mentionKey },
    ['span', {}, HOLE],
  ],
} satisfies Record<JsonMarkType, (attrs: JsonMarkAttrs) => Markup>;

export const getSearchMarkAttributes = (from: number, to: number) => ({
  class: 'SearchHighlightSpan',
  'data-poi-id': `${from}-${to}`,
});
