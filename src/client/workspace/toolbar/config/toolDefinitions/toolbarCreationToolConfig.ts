import { BOARD_DISPLAY_NAME } from '#common/boards/boardConstants.ts';
import { CARD_DISPLAY_NAME, HEADER_CARD_DISPLAY_NAME } from '#common/cards/cardConstants.ts';
import { COLUMN_DISPLAY_NAME } from '#common/columns/columnConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { ElementToolContainer } from '../../components/elementTools/ElementToolContainer.tsx';
import { HeaderTool } from '../../components/elementTools/HeaderTool.tsx';
import type { ToolbarToolDefinition, ToolSettings } from '../../toolbarTypes.ts';
import { HEADER_TOOL_KEY } from '../primaryToolsConstants.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

const READY_TO_TYPE = { selectOnCreate: true, editOnCreate: true };

const elementTool = (id: string, name: string, elementType: ElementType, settings: ToolSettings) =>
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

export const CREATION_TOOLS = {
  ELEMENT_CARD: elementTool('ELEMENT_CARD', CARD_DISPLAY_NAME, ElementType.CARD_TYPE, READY_TO_TYPE),
  ELEMENT_BOARD: elementTool('ELEMENT_BOARD', BOARD_DISPLAY_NAME, ElementType.BOARD_TYPE, READY_TO_TYPE),
  ELEMENT_COLUMN: elementTool('ELEMENT_COLUMN', COLUMN_DISPLAY_NAME, ElementType.COLUMN_TYPE, READY_TO_TYPE),
  ELEMENT_CARD_HEADING: {
    ...elementTool('ELEMENT_CARD_HEADING', HEADER_CARD_DISPLAY_NAME, ElementType.CARD_TYPE, READY_TO_TYPE),
    preferenceKey: HEADER_TOOL_KEY,
    component: HeaderTool,
  },
} satisfies Record<string, ToolbarToolDefinition>;
