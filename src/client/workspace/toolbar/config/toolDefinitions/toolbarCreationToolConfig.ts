import { createElement } from 'react';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { BOARD_DISPLAY_NAME } from '#common/boards/boardConstants.ts';
import { CARD_DISPLAY_NAME, HEADER_CARD_DISPLAY_NAME } from '#common/cards/cardConstants.ts';
import { COLOR_SWATCH_DISPLAY_NAME } from '#common/colorSwatches/colorSwatchesConstants.ts';
import { COLUMN_DISPLAY_NAME } from '#common/columns/columnConstants.ts';
import { COMMENT_THREAD_DISPLAY_NAME } from '#common/comments/commentConstants.ts';
import { DOCUMENT_DISPLAY_NAME } from '#common/documents/documentConstants.ts';
import { SKETCH_DISPLAY_NAME } from '#common/drawings/sketches/sketchConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { LINE_DISPLAY_NAME } from '#common/lines/lineConstants.ts';
import { LINK_DISPLAY_NAME, LINK_ELEMENT_LINK_TYPES } from '#common/links/linkConstants.ts';
import { TABLE_DISPLAY_NAME } from '#common/table/tableConstants.ts';
import { TASK_DISPLAY_NAME } from '#common/tasks/tasksConstants.ts';
import { BoardTool } from '../../components/elementTools/BoardTool.tsx';
import { DrawingTool } from '../../components/elementTools/DrawingTool.tsx';
import { ElementToolContainer } from '../../components/elementTools/ElementToolContainer.tsx';
import { HeaderTool } from '../../components/elementTools/HeaderTool.tsx';
import { createLinkTypeTool } from '../../components/elementTools/LinkTypeTool.tsx';
import { TaskListTool } from '../../components/elementTools/TaskListTool.tsx';
import { FileTool, ImageTool } from '../../components/elementTools/uploadTools/uploadTools.tsx';
import type { ToolbarToolDefinition, ToolSettings } from '../../toolbarTypes.ts';
import {
  AI_ASSISTANT_TOOL_KEY,
  AUDIO_TOOL_KEY,
  HEADER_TOOL_KEY,
  MAP_TOOL_KEY,
  VIDEO_TOOL_KEY,
} from '../primaryToolsConstants.ts';
import { ALL_APP_MODES, COLLAPSE_ORDER, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';
import { feedbackRequired } from '../toolbarToolConfigUtils.ts';

/** Holds the place of a tool that is still loading, or its neighbours would move as they are grabbed. */
const EMPTY_CELL = createElement('div', { className: 'Tool' });

const READY_TO_TYPE = { selectOnCreate: true, editOnCreate: true };

type KebabCase<Text extends string> = Text extends `${infer Head}_${infer Tail}`
  ? `${Lowercase<Head>}-${KebabCase<Tail>}`
  : Lowercase<Text>;
/** The types whose picture, such as "element-task-list", is among the icons. The drawing tool brings its own. */
type PicturedType =
  | { [Type in ElementType]: `element-${KebabCase<Type>}` extends IconName ? Type : never }[ElementType]
  | typeof ElementType.ANNOTATION_TYPE;

const elementTool = (id: string, name: string, elementType: PicturedType, settings: ToolSettings) =>
  ({
    id,
    name,
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    // A selection without tools of its own falls back to these, however many elements it holds.
    multiSelect: true,
    preferenceKey: elementType,
    component: ElementToolContainer,
    toolSettings: { elementType, ...settings },
  }) satisfies ToolbarToolDefinition;

const linkTypeTool = (linkType: string, name: string, preferenceKey: string) => ({
  ...elementTool(`ELEMENT_LINK_${linkType}`, name, ElementType.LINK_TYPE, READY_TO_TYPE),
  preferenceKey,
  component: createLinkTypeTool(linkType),
});

/** In the toolbar's order. */
export const CREATION_TOOLS = {
  ELEMENT_CARD: elementTool('ELEMENT_CARD', CARD_DISPLAY_NAME, ElementType.CARD_TYPE, READY_TO_TYPE),
  ELEMENT_LINK: elementTool('ELEMENT_LINK', LINK_DISPLAY_NAME, ElementType.LINK_TYPE, READY_TO_TYPE),
  ELEMENT_TASK_LIST: {
    ...elementTool('ELEMENT_TASK_LIST', TASK_DISPLAY_NAME, ElementType.TASK_LIST_TYPE, READY_TO_TYPE),
    component: TaskListTool,
  },
  ELEMENT_LINE: elementTool('ELEMENT_LINE', LINE_DISPLAY_NAME, ElementType.LINE_TYPE, { selectOnCreate: true }),
  ELEMENT_BOARD: {
    ...elementTool('ELEMENT_BOARD', BOARD_DISPLAY_NAME, ElementType.BOARD_TYPE, READY_TO_TYPE),
    component: BoardTool,
  },
  ELEMENT_COLUMN: elementTool('ELEMENT_COLUMN', COLUMN_DISPLAY_NAME, ElementType.COLUMN_TYPE, READY_TO_TYPE),
  ELEMENT_COMMENT_THREAD: {
    ...elementTool(
      'ELEMENT_COMMENT_THREAD',
      COMMENT_THREAD_DISPLAY_NAME,
      ElementType.COMMENT_THREAD_TYPE,
      READY_TO_TYPE,
    ),
    permissionPredicate: feedbackRequired,
  },
  ELEMENT_TABLE: elementTool('ELEMENT_TABLE', TABLE_DISPLAY_NAME, ElementType.TABLE_TYPE, READY_TO_TYPE),
  ELEMENT_SKETCH: elementTool('ELEMENT_SKETCH', SKETCH_DISPLAY_NAME, ElementType.SKETCH_TYPE, { selectOnCreate: true }),
  ELEMENT_COLOR_SWATCH: {
    ...elementTool('ELEMENT_COLOR_SWATCH', COLOR_SWATCH_DISPLAY_NAME, ElementType.COLOR_SWATCH_TYPE, {
      selectOnCreate: true,
    }),
    component: lazyView(
      () => import('../../components/elementTools/ColorSwatchTool.tsx'),
      'ColorSwatchTool',
      EMPTY_CELL,
    ),
  },
  ELEMENT_DOCUMENT: elementTool('ELEMENT_DOCUMENT', DOCUMENT_DISPLAY_NAME, ElementType.DOCUMENT_TYPE, READY_TO_TYPE),
  ELEMENT_LINK_AUDIO: linkTypeTool(LINK_ELEMENT_LINK_TYPES.AUDIO, 'Audio', AUDIO_TOOL_KEY),
  ELEMENT_LINK_MAP: linkTypeTool(LINK_ELEMENT_LINK_TYPES.MAP, 'Map', MAP_TOOL_KEY),
  ELEMENT_LINK_VIDEO: linkTypeTool(LINK_ELEMENT_LINK_TYPES.VIDEO, 'Video', VIDEO_TOOL_KEY),
  ELEMENT_CARD_HEADING: {
    ...elementTool('ELEMENT_CARD_HEADING', HEADER_CARD_DISPLAY_NAME, ElementType.CARD_TYPE, READY_TO_TYPE),
    preferenceKey: HEADER_TOOL_KEY,
    component: HeaderTool,
  },
  TOOL_IMAGE: { ...elementTool('TOOL_IMAGE', 'Image', ElementType.IMAGE_TYPE, {}), component: ImageTool },
  TOOL_UPLOAD_FILE: { ...elementTool('TOOL_UPLOAD_FILE', 'Upload', ElementType.FILE_TYPE, {}), component: FileTool },
  TOOL_ANNOTATE: {
    ...elementTool('TOOL_ANNOTATE', 'Draw', ElementType.ANNOTATION_TYPE, {}),
    permissionPredicate: feedbackRequired,
    component: DrawingTool,
  },
  TOOL_AI_ASSISTANT: {
    ...elementTool('TOOL_AI_ASSISTANT', 'AI Ideas', ElementType.CARD_TYPE, {}),
    preferenceKey: AI_ASSISTANT_TOOL_KEY,
    collapseOrder: COLLAPSE_ORDER.EARLY,
    component: lazyView(() => import('../../aiAssistant/AiAssistantTool.tsx'), 'AiAssistantTool', EMPTY_CELL),
  },
} satisfies Record<string, ToolbarToolDefinition>;
