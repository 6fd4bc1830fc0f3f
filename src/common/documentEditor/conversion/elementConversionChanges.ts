// The developers' switch between the formats stores its conversions. The editors convert in memory only.

import type { MaybeElement } from '../../elements/elementModel.ts';
import { getContentField } from '../../elements/utils/elementPropertyUtils.ts';
import type { RichText } from '../getEditorType.ts';
import { convertTiptapToDraft } from './convertTiptapToDraft.ts';
import { type ElementConversionField, toTiptapContent } from './toTiptapContent.ts';

const FIELDS: readonly ElementConversionField[] = ['textContent', 'caption'];

function getChanges(element: MaybeElement, convert: (stored: unknown, field: ElementConversionField) => RichText) {
  const changes: Partial<Record<ElementConversionField, RichText>> = {};
  for (const field of FIELDS) {
    const stored = getContentField(element, field);
    if (stored) changes[field] = convert(stored, field);
  }
  return changes;
}

export const getElementDraftToTiptapChanges = (element: MaybeElement) => getChanges(element, toTiptapContent);

export const getElementTiptapToDraftChanges = (element: MaybeElement) =>
  getChanges(element, (stored) => convertTiptapToDraft(toTiptapContent(stored)));
