import { RICH_TEXT_KEYS, type RichTextKey } from '../../elements/elementConstants.ts';
import type { ElementContent, RichText } from '../../elements/elementModel.ts';
import { EditorType } from '../../elements/elementTypes.ts';
import {
  type ContentDiff,
  createContentDiff,
  patchContentWithDiff,
} from '../../utils/editor/contentDiff/jsonDiffUtil.ts';
import { getEditorType, isTiptapContent } from '../getEditorType.ts';
import type { JsonContent } from '../jsonContent.ts';
import { doesEditorJsonHaveText } from '../richContentQueries.ts';
import type { MergeOptions } from './mergeLines.ts';
import { isReadableJsonContent, mergeRichTexts, toMergeable } from './mergeRichTexts.ts';
import { fromMergeNodes } from './rawContentNodes.ts';

/** A text by its difference to the edited one. */
type TextBase = ContentDiff & Pick<JsonContent, 'origin'>;

/** The texts from which an edit was made. Null: there was none. */
export type TextBases = { [Key in RichTextKey]?: TextBase | null };

type GetText = (key: RichTextKey) => unknown;

/** Every text is merged that says from which one it was made. An emptied text does not say so. */
export const isMergedText = (key: string, value: unknown) =>
  RICH_TEXT_KEYS.some((each) => each === key) && doesEditorJsonHaveText(value);

export function getTextBases(changes: ElementContent, getHeld: GetText): TextBases | undefined {
  const bases: TextBases = {};
  for (const key of RICH_TEXT_KEYS) {
    const [edited, held] = [changes[key], getHeld(key) ?? null];
    if (getEditorType(edited) === EditorType.None) continue;
    const [after, before] = [edited, held].map((text) => toMergeable(text, isTiptapContent(edited), key));
    if (held === null) bases[key] = null;
    else if (after && before) bases[key] = { ...createContentDiff(after, before), origin: before.origin };
  }
  return Object.keys(bases).length > 0 ? bases : undefined;
}

function mergeRichText(
  edited: RichText | string | null | undefined,
  packedBase: TextBase | null,
  stored: unknown,
  key: RichTextKey,
  options?: MergeOptions,
) {
  if (packedBase === null) return mergeRichTexts(undefined, edited, stored, key, options);
  const isNodes = isTiptapContent(edited);
  const patched = patchContentWithDiff(toMergeable(edited, isNodes, key), packedBase);
  if (!isReadableJsonContent(patched)) return edited;
  const base = { ...patched, origin: packedBase.origin };
  return mergeRichTexts(isNodes ? base : fromMergeNodes(base), edited, stored, key, options);
}

/** Lays the texts of an edit over the stored ones, which others may have changed since the edit was begun. */
export function withMergedTexts(
  changes: ElementContent,
  bases: TextBases | undefined,
  getStored: GetText,
  options?: MergeOptions,
): ElementContent {
  if (!bases) return changes;
  const merged: ElementContent = {};
  for (const key of RICH_TEXT_KEYS) {
    // A base that comes without its text changes nothing: the sender may have no right to change that text.
    const base = bases[key];
    if (key in changes && base !== undefined)
      merged[key] = mergeRichText(changes[key], base, getStored(key), key, options);
  }
  return { ...changes, ...merged };
}
