// The developers' switch between the formats stores its conversions. The editors convert in memory only.

import { RICH_TEXT_KEYS, type RichTextKey } from '../../elements/elementConstants.ts';
import type { MaybeElement } from '../../elements/elementModel.ts';
import { getContentField } from '../../elements/utils/elementPropertyUtils.ts';
import type { RichText } from '../getEditorType.ts';
import { convertTiptapToDraft } from './convertTiptapToDraft.ts';
import { toTiptapContent } from './toTiptapContent.ts';

function getChanges(element: MaybeElement, convert: (stored: unknown, field: RichTextKey) => RichText) {
  const changes: Partial<Record<RichTextKey, RichText>> = {};
  for (const field of RICH_TEXT_KEYS) {
    const stored = getContentField(element, field);
    if (stored) changes[field] = convert(stored, field);
  }
  return changes;
}

export const getElementDraftToTiptapChanges = (element: MaybeElement) => getChanges(element, toTiptapContent);

export const getElementTiptapToDraftChanges = (element: MaybeElement) =>
  getChanges(element, (stored) => convertTiptapToDraft(toTiptapContent(stored)));
