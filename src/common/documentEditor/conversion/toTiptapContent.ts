import type { RichTextKey } from '../../elements/elementConstants.ts';
import { toPlainValue } from '../../utils/immutableHelper.ts';
import { isRawContent, isTiptapContent } from '../getEditorType.ts';
import type { JsonContent } from '../jsonContent.ts';
import type { RawContent } from '../rawContent.ts';
import { convertDraftToTiptap, prepareDraftJsCaptionForConversion } from './convertDraftToTiptap.ts';
import { convertSimpleStringToTiptapContent } from './convertSimpleString.ts';

const EMPTY_DOCUMENT = convertSimpleStringToTiptapContent();

const salvageText = ({ blocks }: RawContent) =>
  Array.isArray(blocks) ? blocks.map((block) => block?.text ?? '').join('\n') : '';

const convertElementDraftContentToTiptap = (content: RawContent, field: RichTextKey) =>
  convertDraftToTiptap(field === 'caption' ? prepareDraftJsCaptionForConversion(content) : content);

/** What cannot be converted is shown as far as it can be read, but must not be saved like that. */
export function isConvertible(stored: unknown) {
  const value = toPlainValue(stored);
  try {
    if (isRawContent(value)) convertElementDraftContentToTiptap(value, 'textContent');
    return true;
  } catch {
    return false;
  }
}

/**
 * Stored rich text of any kind as a document with at least one block. The conversion is only in memory:
 * the field changes its format when the editor first saves it.
 */
export function toTiptapContent(stored: unknown, field: RichTextKey = 'textContent'): JsonContent {
  const value = toPlainValue(stored);
  if (typeof value === 'string') return convertSimpleStringToTiptapContent(value);
  if (isTiptapContent(value)) return value.content.length ? value : EMPTY_DOCUMENT;
  if (!isRawContent(value) || !value.blocks.length) return EMPTY_DOCUMENT;

  try {
    return convertElementDraftContentToTiptap(value, field);
  } catch (error) {
    console.error('Failed to convert a text to the node format', error);
    return convertSimpleStringToTiptapContent(salvageText(value));
  }
}
