import { EditorType } from '../elements/elementTypes.ts';
import { prop } from '../utils/immutableHelper.ts';
import type { JsonContent } from './jsonContent.ts';
import type { RawContent } from './rawContent.ts';

/** What an editor saves. */
export type RichText = JsonContent | RawContent;

const getDraftBlocks = prop('blocks');
const getTiptapContent = prop('content');

/** The shape of a text tells its format, which no field records. A plain text has none. */
export function getEditorType(value: unknown): EditorType {
  if (getDraftBlocks(value)) return EditorType.RawContent;
  return getTiptapContent(value) ? EditorType.JsonContent : EditorType.None;
}

export const isTiptapContent = (value: unknown): value is JsonContent =>
  getEditorType(value) === EditorType.JsonContent;

export const isRawContent = (value: unknown): value is RawContent => getEditorType(value) === EditorType.RawContent;
