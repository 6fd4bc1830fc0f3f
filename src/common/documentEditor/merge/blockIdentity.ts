import { JsonAlignment, type JsonNode } from '../jsonContent.ts';
import type { PathNode } from './textLines.ts';

/** Attributes with these values are written out by an editor, and left out by a text from elsewhere. */
const DEFAULTS: unknown[] = [undefined, null, false, '', 1, JsonAlignment.left];

export const withoutDefault = (value: unknown) => (DEFAULTS.includes(value) ? null : value);

const readAttrs = (attrs: object = {}) =>
  Object.entries(attrs)
    .filter(([name, value]) => name !== 'key' && !DEFAULTS.includes(value))
    .toSorted(([a], [b]) => (a < b ? -1 : 1));

const describe = ({ type, text, attrs, marks, content, begins }: JsonNode & PathNode): unknown[] => [
  type,
  text,
  readAttrs(attrs),
  marks?.map((mark) => [mark.type, readAttrs(mark.attrs)]),
  content?.map(describe),
  begins,
];

/** Leaves out the keys, since two windows that open a text without any give different ones to the same block. */
export const getIdentity = (nodes: readonly (JsonNode | PathNode)[] = []) => JSON.stringify(nodes.map(describe));
