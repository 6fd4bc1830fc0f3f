import { Mark, markInputRule, markPasteRule } from '@tiptap/core';
import { Bold as BaseBold } from '@tiptap/extension-bold';
import { Code } from '@tiptap/extension-code';
import { Italic as BaseItalic } from '@tiptap/extension-italic';
import { Strike as BaseStrike } from '@tiptap/extension-strike';
import { Underline as BaseUnderline } from '@tiptap/extension-underline';
import { escapeRegExp } from 'es-toolkit';
import { JsonMarkType } from '#common/documentEditor/jsonContent.ts';
import { toHighlightColor, toTextColor } from '../textMarkup.ts';
import { renderMark } from './drawnFromMarkup.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    textColor: { setColor: (color: string) => ReturnType; unsetColor: () => ReturnType };
    highlight: {
      setHighlight: (attributes: { color: string }) => ReturnType;
      toggleHighlight: (attributes: { color: string }) => ReturnType;
      unsetHighlight: () => ReturnType;
    };
  }
}

/** Blanks stand only outside of the signs: "2 * 3 * 4" and "~5 or ~6" are no markup. */
function createMarkPattern(sign: string) {
  const escaped = escapeRegExp(sign);
  return `(?:^|\\s)(${escaped}(?!\\s)([^${sign[0]}]+)(?<!\\s)${escaped})`;
}
const createInputRegex = (sign: string) => new RegExp(`${createMarkPattern(sign)}$`);
const createPasteRegex = (sign: string) => new RegExp(createMarkPattern(sign), 'g');

const singleStarInputRegex = createInputRegex('*');
const doubleStarInputRegex = createInputRegex('**');
const doubleUnderscoreInputRegex = createInputRegex('__');
const underscoreInputRegex = createInputRegex('_');

const DEFAULT_HIGHLIGHT = { color: 'green' };
const COLOR_MARKS = `${JsonMarkType.textStyle} ${JsonMarkType.highlight}`;

export const CodeMark = Code.extend({
  priority: 1001,
  excludes: JsonMarkType.code,
  parseHTML: () => [{ tag: 'code, kbd, samp, tt' }],
  renderHTML: renderMark,
});

export const Bold = BaseBold.extend({
  renderHTML: renderMark,
  addInputRules() {
    const patterns = [singleStarInputRegex, doubleStarInputRegex, doubleUnderscoreInputRegex];
    return patterns.map((find) => markInputRule({ find, type: this.type }));
  },
  addPasteRules() {
    return ['**', '__'].map((sign) => markPasteRule({ find: createPasteRegex(sign), type: this.type }));
  },
});

export const Italic = BaseItalic.extend({
  renderHTML: renderMark,
  addInputRules() {
    return [markInputRule({ find: underscoreInputRegex, type: this.type })];
  },
  addPasteRules() {
    return ['*', '_'].map((sign) => markPasteRule({ find: createPasteRegex(sign), type: this.type }));
  },
});

export const Strike = BaseStrike.extend({
  renderHTML: renderMark,
  addKeyboardShortcuts: () => ({ 'Mod-Shift-x': ({ editor }) => editor.commands.toggleStrike() }),
  addInputRules() {
    return [markInputRule({ find: createInputRegex('~'), type: this.type })];
  },
  addPasteRules() {
    return [markPasteRule({ find: createPasteRegex('~~'), type: this.type })];
  },
});

export const Underline = BaseUnderline.extend({ renderHTML: renderMark });

const readTextColor = (element: HTMLElement) => toTextColor(element.style.color.replace(/['"]/g, '')) ?? null;

export const TextStyle = Mark.create({
  name: JsonMarkType.textStyle,
  excludes: COLOR_MARKS,
  addAttributes: () => ({ color: { default: null, parseHTML: readTextColor } }),
  parseHTML: () => [{ tag: 'span', consuming: false, getAttrs: (element) => (readTextColor(element) ? {} : false) }],
  renderHTML: renderMark,
  addCommands() {
    return {
      setColor:
        (color) =>
        ({ commands }) =>
          commands.setMark(this.name, { color }),
      unsetColor:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name),
    };
  },
});

export const TextHighlight = Mark.create({
  name: JsonMarkType.highlight,
  excludes: COLOR_MARKS,
  addAttributes: () => ({
    color: {
      default: null,
      parseHTML: (element) => toHighlightColor(element.dataset.color) ?? DEFAULT_HIGHLIGHT.color,
    },
  }),
  parseHTML: () => [{ tag: 'mark' }],
  renderHTML: renderMark,
  addCommands() {
    return {
      setHighlight:
        (attributes) =>
        ({ commands }) =>
          commands.setMark(this.name, attributes),
      toggleHighlight:
        (attributes) =>
        ({ commands }) =>
          commands.toggleMark(this.name, attributes),
      unsetHighlight:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name),
    };
  },
  addKeyboardShortcuts() {
    const toggle = () => this.editor.commands.toggleHighlight(DEFAULT_HIGHLIGHT);
    return { 'Mod-j': toggle, 'Mod-Shift-h': toggle };
  },
  addInputRules() {
    return [markInputRule({ find: createInputRegex('=='), type: this.type, getAttributes: DEFAULT_HIGHLIGHT })];
  },
  addPasteRules() {
    return [markPasteRule({ find: createPasteRegex('=='), type: this.type, getAttributes: DEFAULT_HIGHLIGHT })];
  },
});
