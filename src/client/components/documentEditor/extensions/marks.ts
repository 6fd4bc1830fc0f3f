import { Mark, markInputRule, markPasteRule, PasteRule } from '@tiptap/core';
import { Bold as BaseBold } from '@tiptap/extension-bold';
import { Code } from '@tiptap/extension-code';
import { Italic as BaseItalic } from '@tiptap/extension-italic';
import { Strike as BaseStrike } from '@tiptap/extension-strike';
import { Underline as BaseUnderline } from '@tiptap/extension-underline';
import { convertMarkdownToTiptapContent } from '#common/documentEditor/conversion/convertMarkdown.ts';
import { JsonMarkType } from '#common/documentEditor/jsonContent.ts';
import { smartQuorvineMemoize } from '#common/utils/memoize.ts';
import { UNSPACED_CHARACTER } from '#common/utils/stringUtil.ts';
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

/**
 * The text between two equal markers. They count at the start of a word, also within brackets or quotes, and with no
 * space on their inner side, so that "2 * 3 * 4" and the stars of two footnotes leave what stands between them alone.
 * Where no blanks part the words, double markers count anywhere, but for "~~": tildes end a friendly Chinese sentence.
 */
function createMarkerPattern(marker: string) {
  const [character] = marker;
  const edge = `[^\\s${character}]`;
  const markers = `[${character}]{${marker.length}}`;
  const before = marker.length > 1 && character !== '~' ? `|${UNSPACED_CHARACTER}` : '';
  return `(?<=^|[\\s([{"'“‘]${before})${markers}(${edge}|${edge}[^${character}]*${edge})${markers}(?!\\w)`;
}
const createInputRegex = (marker: string) => new RegExp(`${createMarkerPattern(marker)}$`, 'u');
const createPasteRegex = (marker: string) => new RegExp(createMarkerPattern(marker), 'gu');

const isMarkdown = smartQuorvineMemoize((text: string) => !!convertMarkdownToTiptapContent(text));

/** Markdown is read as a whole before the rules come, so the characters that are left in it stand for themselves. */
function wasReadAsMarkdown({ clipboardData }: ClipboardEvent) {
  return !!clipboardData && !clipboardData.getData('text/html') && isMarkdown(clipboardData.getData('text/plain'));
}

/** Leaves alone what stands for itself, as the underscores of `__init__` do in code. */
const sparingLiterals = (rule: PasteRule) =>
  new PasteRule({
    find: rule.find,
    handler(props) {
      const { state, range, pasteEvent } = props;
      const isCode = state.doc.rangeHasMark(range.from, range.to, state.schema.marks[JsonMarkType.code]);
      return isCode || (pasteEvent && wasReadAsMarkdown(pasteEvent)) ? null : rule.handler(props);
    },
  });

const DEFAULT_HIGHLIGHT = { color: 'green' };
const COLOR_MARKS = `${JsonMarkType.textStyle} ${JsonMarkType.highlight}`;

export const CodeMark = Code.extend({
  priority: 1001,
  excludes: JsonMarkType.code,
  parseHTML: () => [{ tag: 'code, kbd, samp, tt' }],
  renderHTML: renderMark,
  addPasteRules() {
    return this.parent?.().map(sparingLiterals) ?? [];
  },
});

// The framework also binds the capital letters of these three. With Shift, they belong to quotes and lists.
export const Bold = BaseBold.extend({
  renderHTML: renderMark,
  addKeyboardShortcuts: () => ({ 'Mod-b': ({ editor }) => editor.commands.toggleBold() }),
  addInputRules() {
    return ['*', '**', '__'].map((marker) => markInputRule({ find: createInputRegex(marker), type: this.type }));
  },
  addPasteRules() {
    return ['**', '__'].map((marker) =>
      sparingLiterals(markPasteRule({ find: createPasteRegex(marker), type: this.type })),
    );
  },
});

export const Italic = BaseItalic.extend({
  renderHTML: renderMark,
  addKeyboardShortcuts: () => ({ 'Mod-i': ({ editor }) => editor.commands.toggleItalic() }),
  addInputRules() {
    return [markInputRule({ find: createInputRegex('_'), type: this.type })];
  },
  addPasteRules() {
    return ['*', '_'].map((marker) =>
      sparingLiterals(markPasteRule({ find: createPasteRegex(marker), type: this.type })),
    );
  },
});

export const Strike = BaseStrike.extend({
  renderHTML: renderMark,
  addKeyboardShortcuts: () => ({ 'Mod-Shift-x': ({ editor }) => editor.commands.toggleStrike() }),
  addInputRules() {
    return ['~', '~~'].map((marker) => markInputRule({ find: createInputRegex(marker), type: this.type }));
  },
  addPasteRules() {
    return [sparingLiterals(markPasteRule({ find: createPasteRegex('~~'), type: this.type }))];
  },
});

export const Underline = BaseUnderline.extend({
  renderHTML: renderMark,
  addKeyboardShortcuts: () => ({ 'Mod-u': ({ editor }) => editor.commands.toggleUnderline() }),
});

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
    return [
      sparingLiterals(
        markPasteRule({ find: createPasteRegex('=='), type: this.type, getAttributes: DEFAULT_HIGHLIGHT }),
      ),
    ];
  },
});
