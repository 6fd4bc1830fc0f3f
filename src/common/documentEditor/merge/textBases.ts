import type { ElementContent, RichText } from '../../elements/elementModel.ts';
import { EditorType } from '../../elements/elementTypes.ts';
import {
  type ContentDiff,
  createContentDiff,
  patchContentWithDiff,
} from '../../utils/editor/contentDiff/jsonDiffUtil.ts';
import { getEditorType, isTiptapContent } from '../getEditorType.ts';
import { isReadableJsonContent, mergeRichTexts, toMergeable } from './mergeRichTexts.ts';
import { fromMergeNodes } from './rawContentNodes.ts';

/** Of a name, the later one counts whole: the words of two would make a third that nobody chose. */
const MERGED_KEYS = ['textContent', 'caption'] as const;
type MergedKey = (typeof MERGED_KEYS)[number];

/** The texts from which an edit was made, by their difference to the edited one. Null: there was none. */
export type TextBases = { [Key in MergedKey]?: ContentDiff | null };

type GetText = (key: string) => unknown;

export function getTextBases(changes: ElementContent, getHeld: GetText): TextBases | undefined {
  const bases: TextBases = {};
  for (const key of MERGED_KEYS) {
    const [edited, held] = [changes[key], getHeld(key) ?? null];
    if (getEditorType(edited) === EditorType.None) continue;
    const [after, before] = [edited, held].map((text) => toMergeable(text, isTiptapContent(edited), key));
    if (held === null) bases[key] = null;
    else if (after && before) bases[key] = createContentDiff(after, before);
  }
  return Object.keys(bases).length > 0 ? bases : undefined;
}

function mergeRichText(
  edited: RichText | string | null | undefined,
  packedBase: unknown,
  stored: unknown,
  key: MergedKey,
) {
  if (packedBase === null) return mergeRichTexts(undefined, edited, stored, key);
  const isNodes = isTiptapContent(edited);
  const base = patchContentWithDiff(toMergeable(edited, isNodes, key), packedBase);
  if (!isReadableJsonContent(base)) return edited;
  return mergeRichTexts(isNodes ? base : fromMergeNodes(base), edited, stored, key);
}

/** Lays the texts of an edit over the stored ones, which others may have changed since the edit was begun. */
export function withMergedTexts(
  changes: ElementContent,
  bases: TextBases | undefined,
  getStored: GetText,
): ElementContent {
  if (!bases) return changes;
  const merged: ElementContent = {};
  for (const key of MERGED_KEYS) {
    // A base alone says nothing of the text, which the sender may have no right to change.
    if (key in changes && bases[key] !== undefined) {
      merged[key] = mergeRichText(changes[key], bases[key], getStored(key), key);
    }
  }
  return { ...changes, ...merged };
}
