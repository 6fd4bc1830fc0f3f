/*
 * Names the keys of toolbar tools and the sets offered directly by default, with a separate set
 * for touch.
 */
import { ElementType } from '#common/elements/elementTypes.ts';

/** By tool key: whether the toolbar offers the tool directly. */
export type PrimaryTools = Record<string, boolean>;

export const AUDIO_TOOL_KEY = 'LINK-AUDIO';
export const MAP_TOOL_KEY = 'LINK-MAP';
export const VIDEO_TOOL_KEY = 'LINK-VIDEO';
export const HEADER_TOOL_KEY = 'CARD-HEADER';
export const AI_ASSISTANT_TOOL_KEY = 'AI_ASSISTANT_TOOL';
export const MORE_TOOL = 'MORE_TOOL';

/**
 * Listed keys map to true and others are absent rather than false, so test for truthiness instead
 * of comparing with false. A key given twice simply ends up as one entry.
 */
const createToolMap = (keys: string[]): PrimaryTools => Object.fromEntries(keys.map((key) => [key, true]));

const PRIMARY_EVERYWHERE = [
  ElementType.CARD_TYPE,
  ElementType.LINK_TYPE,
  ElementType.TASK_LIST_TYPE,
  ElementType.BOARD_TYPE,
  ElementType.COLUMN_TYPE,
  ElementType.TABLE_TYPE,
  ElementType.COMMENT_THREAD_TYPE,
  ElementType.IMAGE_TYPE,
  ElementType.FILE_TYPE,
  ElementType.ANNOTATION_TYPE,
];

export const DEFAULT_PRIMARY_TOOLS = createToolMap([
  ...PRIMARY_EVERYWHERE,
  ElementType.LINE_TYPE,
  AI_ASSISTANT_TOOL_KEY,
]);
export const DEFAULT_PRIMARY_TOOLS_TOUCH = createToolMap([...PRIMARY_EVERYWHERE, ElementType.SKETCH_TYPE]);
