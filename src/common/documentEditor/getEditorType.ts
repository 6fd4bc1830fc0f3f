import { EditorType } from '../elements/elementTypes.ts';
import { prop } from '../utils/immutableHelper.ts';
import type { JsonContent } from './jsonContent.ts';
import type { RawContent } from './rawContent.ts';

/** What an editor saves. */
export type RichText = JsonContent | RawContent;

const getDraftBlocks = prop('blocks');
const getTiptapContent = prop('content');

/** No field records the format: the shape tells it. A plain text is neither. */
export function getEditorType(value: unknown): EditorType {
  if (getDraftBlocks(value)) return EditorType.RawContent;
  return getTiptapContent(value) ? EditorType.JsonContent : EditorType.None;
}

export const isTiptapContent = (value: unknown): value is JsonContent =>
  getEditorType(value) === EditorType.JsonContent;

export const isRawContent = (value: unknown): value is RawContent => getEditorType(value) === EditorType.RawContent;
