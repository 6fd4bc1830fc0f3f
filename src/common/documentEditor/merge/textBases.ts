import type { ElementContent, RichText } from '../../elements/elementModel.ts';
import { EditorType } from '../../elements/elementTypes.ts';
import {
  type ContentDiff,
  createContentDiff,
  patchContentWithDiff,
} from '../../utils/editor/contentDiff/jsonDiffUtil.ts';
import { getEditorType, isTiptapContent } from '../getEditorType.ts';
import { mergePlainTexts } from './mergeInline.ts';
import { isReadableJsonContent, mergeRichTexts, toMergeable } from './mergeRichTexts.ts';
import { fromMergeNodes } from './rawContentNodes.ts';

const RICH_TEXT_KEYS = ['textContent', 'caption'] as const;
type RichTextKey = (typeof RICH_TEXT_KEYS)[number];

/** The texts from which an edit was made, rich ones by their difference to the edited one. Null: there was none. */
export type TextBases = { [Key in RichTextKey]?: ContentDiff | null } & { title?: string | null };

type GetText = (key: string) => unknown;

export function getTextBases(changes: ElementContent, getHeld: GetText): TextBases | undefined {
  const bases: TextBases = {};
  for (const key of RICH_TEXT_KEYS) {
    const [edited, held] = [changes[key], getHeld(key) ?? null];
    if (getEditorType(edited) === EditorType.None) continue;
    const [after, before] = [edited, held].map((text) => toMergeable(text, isTiptapContent(edited), key));
    if (held === null) bases[key] = null;
    else if (after && before) bases[key] = createContentDiff(after, before);
  }
  const title = getHeld('title') ?? null;
  if (typeof changes.title === 'string' && (title === null || typeof title === 'string')) bases.title = title;
  return Object.keys(bases).length > 0 ? bases : undefined;
}

function mergeRichText(
  edited: RichText | string | null | undefined,
  packedBase: unknown,
  stored: unknown,
  key: RichTextKey,
) {
  if (packedBase === null) return mergeRichTexts(undefined, edited, stored, key);
  const isNodes = isTiptapContent(edited);
  const base = patchContentWithDiff(toMergeable(edited, isNodes, key), packedBase);
  if (!isReadableJsonContent(base)) return edited;
  return mergeRichTexts(isNodes ? base : fromMergeNodes(base), edited, stored, key);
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
      merged[key] = mergeRichText(changes[key], bases[key], getStored(key), key);
    }
  }
  const [base, title, storedTitle] = [bases.title ?? '', changes.title, getStored('title')];
  if (bases.title !== undefined && isText(base) && isText(title) && isText(storedTitle)) {
    merged.title = mergePlainTexts(base, title, storedTitle);
  }
  return { ...changes, ...merged };
}
