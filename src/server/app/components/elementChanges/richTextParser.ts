import { isPlainObject } from 'es-toolkit';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { badRequest } from '../../http/refusals.ts';
import { isLaidOutSoon } from '../../parsers.ts';

const isListOf = (isItem: (item: unknown) => boolean, value: unknown) =>
  value === undefined || value === null || (Array.isArray(value) && value.every(isItem));

const isTyped = (value: unknown) => isPlainObject(value) && typeof value.type === 'string';

/** Attributes and unknown types are left to the editors. */
const isNode = (value: unknown): boolean =>
  isPlainObject(value) &&
  typeof value.type === 'string' &&
  ['undefined', 'string'].includes(typeof value.text) &&
  isListOf(isTyped, value.marks) &&
  isListOf(isNode, value.content);

const isBlock = (value: unknown) => isPlainObject(value) && typeof value.text === 'string';

/** Every reader of a text walks through its nodes or blocks, and fails at one that is none. */
export function requireReadableText(value: unknown) {
  if (!isPlainObject(value)) return;
  const isReadable = 'blocks' in value ? isListOf(isBlock, value.blocks) : !value.content || isNode(value);
  // One letter can reach over many nodes.
  if (!isReadable || !isLaidOutSoon(getEditorJsonText(value))) throw badRequest('The text is malformed.');
}
