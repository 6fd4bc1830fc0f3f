import { isEqualJson } from '../../utils/equality.ts';
import { type Match, matchSequences } from '../../utils/matchSequences.ts';
import {
  isTiptapTextBlockNodeType,
  JsonAlignment,
  type JsonContent,
  type JsonNode,
  JsonNodeType,
  LIST_CONTAINER_TYPES,
} from '../jsonContent.ts';
import { isAlike, mergeInline } from './mergeInline.ts';
import { mergeSequences } from './mergeSequences.ts';

/** How many blocks are tried for one that was rewritten. */
const SEARCH_LENGTH = 20;

/** What an editor writes out, and a text from elsewhere leaves out. */
const DEFAULTS: unknown[] = [undefined, null, false, '', 1, JsonAlignment.left];

const withoutDefault = (value: unknown) => (DEFAULTS.includes(value) ? null : value);

const readAttrs = (attrs: object = {}) =>
  Object.entries(attrs)
    .filter(([name, value]) => name !== 'key' && !DEFAULTS.includes(value))
    .toSorted(([a], [b]) => (a < b ? -1 : 1));

const describe = ({ type, text, attrs, marks, content }: JsonNode): unknown[] => [
  type,
  text,
  readAttrs(attrs),
  marks?.map((mark) => [mark.type, readAttrs(mark.attrs)]),
  content?.map(describe),
];

/** Leaves out the keys: two windows that open a text without any give different ones to the same block. */
const getIdentity = (block: JsonNode) => JSON.stringify(describe(block));

const isSameBlock = (a: JsonNode, b: JsonNode) => a === b || getIdentity(a) === getIdentity(b);

const getContent = ({ content = [] }: JsonNode) => content;

/** Blocks of one kind can turn into each other. */
function getKind({ type }: JsonNode) {
  if (isTiptapTextBlockNodeType(type)) return 'text';
  if (LIST_CONTAINER_TYPES.has(type)) return 'list';
  return type === JsonNodeType.taskItem ? JsonNodeType.listItem : type;
}

function isCounterpart(before: JsonNode, after: JsonNode, isRewritten: boolean) {
  const kind = getKind(before);
  if (kind !== getKind(after)) return false;
  if (isRewritten || (before.attrs?.key && before.attrs.key === after.attrs?.key)) return true;
  return kind !== 'text' || isAlike(before, after);
}

/** A list may have become one of another kind while somebody else added an item. */
function withItemsOf(listType: JsonNode['type'], blocks: JsonNode[]): JsonNode[] {
  if (!LIST_CONTAINER_TYPES.has(listType)) return blocks;
  const type = listType === JsonNodeType.taskList ? JsonNodeType.taskItem : JsonNodeType.listItem;
  return blocks.map((block) => (block.type === type ? block : { ...block, type }));
}

/** Blocks that are equal, and between those the ones that were rewritten. */
function matchBlocks(base: readonly JsonNode[], side: readonly JsonNode[]): Match[] {
  const matches: Match[] = [];
  let [baseIndex, index] = [0, 0];
  for (const equal of [...matchSequences(base.map(getIdentity), side.map(getIdentity)), [base.length, side.length]]) {
    // As many as before: none came or went.
    const isRewritten = equal[0] - baseIndex === equal[1] - index;
    for (; baseIndex < equal[0]; baseIndex++) {
      const candidates = side.slice(index, Math.min(equal[1], index + SEARCH_LENGTH));
      const found = candidates.findIndex((candidate) => isCounterpart(base[baseIndex], candidate, isRewritten));
      if (found < 0) continue;
      matches.push([baseIndex, index + found]);
      index += found + 1;
    }
    if (baseIndex < base.length) matches.push([equal[0], equal[1]]);
    [baseIndex, index] = [equal[0] + 1, equal[1] + 1];
  }
  return matches;
}

const mergeAttrs = (base: object = {}, edited: object = {}, stored: object = {}) => {
  const own = Object.entries(edited).filter(
    ([name, value]) => withoutDefault(value) !== withoutDefault(base[name as keyof typeof base]),
  );
  const dropped = Object.keys(base).filter((name) => !(name in edited));
  const others = Object.entries(stored).filter(([name]) => !dropped.includes(name));
  return Object.fromEntries([...others, ...own]);
};

function mergeBlock(base: JsonNode, edited: JsonNode | undefined, stored: JsonNode | undefined): JsonNode | undefined {
  // Whoever removes a block has not seen what the other has meanwhile written into it.
  if (!edited || !stored) return [edited, stored].find((block) => block && !isSameBlock(block, base));
  if (isSameBlock(base, stored)) return edited;
  if (isSameBlock(base, edited)) return stored;

  const isText = isTiptapTextBlockNodeType(base.type);
  const content = (isText ? mergeInline : mergeBlocks)(getContent(base), getContent(edited), getContent(stored));
  if (!isText && content.length === 0) return undefined;

  const type = edited.type === base.type ? stored.type : edited.type;
  const attrs = mergeAttrs(base.attrs, edited.attrs, stored.attrs);
  const key = stored.attrs?.key ?? edited.attrs?.key;
  return {
    type,
    ...((edited.attrs || stored.attrs) && { attrs: { ...attrs, ...(key && { key }) } }),
    ...(content.length > 0 && { content: withItemsOf(type, content) }),
  };
}

const mergeBlocks = (base: JsonNode[], edited: JsonNode[], stored: JsonNode[]): JsonNode[] =>
  mergeSequences(base, edited, stored, { match: matchBlocks, getIdentity, mergeItem: mergeBlock });

export const isSameText = (a: JsonContent | undefined, b: JsonContent) =>
  isEqualJson(a, b) || (!!a && isSameBlock(a, b));

/** One text with the edits of two that were both made from `base`: block by block, and within a block word by word. */
export function mergeTexts(base: JsonContent | undefined, edited: JsonContent, stored: JsonContent): JsonContent {
  if (isSameText(base, stored) || isSameText(edited, stored)) return edited;
  if (isSameText(base, edited)) return stored;
  const content = mergeBlocks(getContent(base ?? { type: JsonNodeType.doc }), edited.content, stored.content);
  return { ...stored, content: content.length > 0 ? content : [{ type: JsonNodeType.paragraph }] };
}
