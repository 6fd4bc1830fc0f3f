import { isPlainObject } from 'es-toolkit';
import type { ElementContent, RichText } from '../../elements/elementModel.ts';
import {
  type ContentDiff,
  createContentDiff,
  patchContentWithDiff,
} from '../../utils/editor/contentDiff/jsonDiffUtil.ts';
import { isTiptapContent } from '../getEditorType.ts';
import type { JsonContent } from '../jsonContent.ts';
import { mergePlainTexts } from './mergeInline.ts';
import { mergeTexts } from './mergeTexts.ts';

const RICH_TEXT_KEYS = ['textContent', 'caption'] as const;
const MAX_DEPTH = 100;

/** The texts from which an edit was made, rich ones by their difference to the edited one. Null: there was none. */
export type TextBases = { [Key in (typeof RICH_TEXT_KEYS)[number]]?: ContentDiff | null } & { title?: string | null };

type GetText = (key: string) => unknown;

export function getTextBases(changes: ElementContent, getHeld: GetText): TextBases | undefined {
  const bases: TextBases = {};
  for (const key of RICH_TEXT_KEYS) {
    const [edited, held] = [changes[key], getHeld(key) ?? null];
    if (!isTiptapContent(edited)) continue;
    if (held === null) bases[key] = null;
    else if (isTiptapContent(held)) bases[key] = createContentDiff(edited, held);
  }
  const title = getHeld('title') ?? null;
  if (typeof changes.title === 'string' && (title === null || typeof title === 'string')) bases.title = title;
  return Object.keys(bases).length > 0 ? bases : undefined;
}

/** Stored texts are not checked when they arrive. One that cannot be read cannot be merged either. */
const isReadable = (node: unknown, depth = 0): boolean =>
  isPlainObject(node) &&
  typeof node.type === 'string' &&
  (node.text === undefined || typeof node.text === 'string') &&
  (node.attrs === undefined || isPlainObject(node.attrs)) &&
  (node.marks === undefined ||
    (Array.isArray(node.marks) && node.marks.every((mark) => isReadable(mark, MAX_DEPTH)))) &&
  (node.content === undefined ||
    (depth < MAX_DEPTH && Array.isArray(node.content) && node.content.every((child) => isReadable(child, depth + 1))));

const isReadableText = (value: unknown): value is JsonContent => isTiptapContent(value) && isReadable(value);

function mergeRichText(edited: RichText | string | null | undefined, packedBase: unknown, stored: unknown) {
  if (!isReadableText(edited) || !isReadableText(stored)) return edited;
  if (packedBase === null) return mergeTexts(undefined, edited, stored);
  const base = patchContentWithDiff(edited, packedBase);
  return isReadableText(base) ? mergeTexts(base, edited, stored) : edited;
}

const isText = (value: unknown): value is string => typeof value === 'string';

/** Lays the texts of an edit over the stored ones, which others may have changed since the edit was begun. */
export function withMergedTexts(
  changes: ElementContent,
  bases: TextBases | undefined,
  getStored: GetText,
): ElementContent {
  if (!bases) return changes;
  const merged: ElementContent = {};
  for (const key of RICH_TEXT_KEYS) {
    // A base alone says nothing of the text, which the sender may have no right to change.
    if (key in changes && bases[key] !== undefined) {
      merged[key] = mergeRichText(changes[key], bases[key], getStored(key));
    }
  }
  const [base, title, storedTitle] = [bases.title ?? '', changes.title, getStored('title')];
  if (bases.title !== undefined && isText(base) && isText(title) && isText(storedTitle)) {
    merged.title = mergePlainTexts(base, title, storedTitle);
  }
  return { ...changes, ...merged };
}
