import { type JsonMark, JsonMarkType, type JsonNode } from '../jsonContent.ts';
import { createInlineNodes } from './convertSimpleString.ts';

/**
 * The marked text holds no second opening marker: each that is never closed would else be followed to the end of the
 * line. A character after a backslash stands for itself.
 */
const PATTERNS = [
  /\\(?<escaped>[!-/:-@[-`{-~])/,
  /(?<!`)(?<ticks>`+)(?!`)(?<code>.+?)(?<!`)\k<ticks>(?!`)/,
  /\*\*(?!\s|\*\*)(?<bold>(?:\\.|(?!\*\*(?!\*(?!\*\*)))[^\\])+)(?<=\S)\*\*/,
  /__(?!\s|__)(?<heavy>(?:\\.|(?!__(?!_))[^\\])+)(?<=\S)__/,
  /(?<![\w*])\*(?=[^\s*])(?<italic>(?:\\.|[^*\\])+)(?<=\S)\*(?!\w)/,
  /(?<!\w)_(?=[^\s_])(?<slanted>(?:\\.|[^_\\])+)(?<=\S)_(?!\w)/,
  /~~(?=\S)(?<strike>(?:\\.|(?!~~)[^\\])+)(?<=\S)~~/,
  /<(?<address>https?:[^<>\s]+)>/,
  /!?\[(?<label>(?:\\.|`[^`]+`|[^[\]\\`])+)\]\((?:<(?<enclosed>[a-z]+:[^<>]*)>|(?<href>[a-z]+:(?:[^\s()]|\([^\s()]*\))+))(?:\s[^()]*)?\)/,
];
const ANY_PATTERN = new RegExp(PATTERNS.map(({ source }) => source).join('|'), 'gis');

/** Code that begins or ends with a backtick stands between blanks. */
const trimCode = (code: string) => code.replace(/^ (.*\S.*) $/s, '$1');

type Groups = Record<string, string | undefined>;

/** What is written with markers and yet is plain text. A mail address is a link by itself. */
const getPlainText = ({ escaped, address, label, enclosed }: Groups) =>
  escaped ?? address ?? (enclosed === `mailto:${label}` ? label : undefined);

function readMarkedText(groups: Groups, marks: JsonMark[]): JsonNode[] {
  const { code, label = '' } = groups;
  const bold = groups.bold ?? groups.heavy;
  const italic = groups.italic ?? groups.slanted;
  const readInner = (text: string, mark: JsonMark) => readMarkdownLine(text, [...marks, mark]);

  if (code) return createInlineNodes(trimCode(code), [...marks, { type: JsonMarkType.code }]);
  if (bold) return readInner(bold, { type: JsonMarkType.bold });
  if (italic) return readInner(italic, { type: JsonMarkType.italic });
  if (groups.strike) return readInner(groups.strike, { type: JsonMarkType.strike });
  return readInner(label, { type: JsonMarkType.link, attrs: { href: groups.enclosed ?? groups.href } });
}

/** Reads what markdown marks within a text. */
export function readMarkdownLine(text: string, marks: JsonMark[] = []): JsonNode[] {
  const nodes: JsonNode[] = [];
  let plainText = '';
  let end = 0;
  for (const { 0: written, index, groups = {} } of text.matchAll(ANY_PATTERN)) {
    plainText += text.slice(end, index) + (getPlainText(groups) ?? '');
    end = index + written.length;
    if (getPlainText(groups) !== undefined) continue;
    nodes.push(...createInlineNodes(plainText, marks), ...readMarkedText(groups, marks));
    plainText = '';
  }
  return [...nodes, ...createInlineNodes(plainText + text.slice(end), marks)];
}
