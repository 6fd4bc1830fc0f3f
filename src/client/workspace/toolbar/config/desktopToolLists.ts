import { getEditingRangeTools, getEditingTools, getSelectedTools } from '#common/elements/elementRegistry.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import { type BaseToolLists, ToolbarListType, type ToolbarToolDefinition, type ToolbarUser } from '../toolbarTypes.ts';
import { getHasToolPreferenceEnabled, getUserPrimaryElementTools } from '../utils/primaryToolsUtils.ts';
import { type GetToolsOfType, getElementTypeToolsIntersection } from '../utils/toolbarAvailableToolsUtils.ts';
import { COLLAPSE_ORDER } from './toolbarToolConfigConstants.ts';
import { CREATION_TOOLS } from './toolDefinitions/toolbarCreationToolConfig.ts';
import { META_TOOLS } from './toolDefinitions/toolbarMetaToolConfig.ts';

const CREATE_ELEMENT_TOOLS_DEFAULT: ToolbarToolDefinition[] = [
  CREATION_TOOLS.ELEMENT_CARD,
  CREATION_TOOLS.ELEMENT_LINK,
  CREATION_TOOLS.ELEMENT_TASK_LIST,
  CREATION_TOOLS.ELEMENT_LINE,
  CREATION_TOOLS.ELEMENT_BOARD,
  CREATION_TOOLS.ELEMENT_COLUMN,
  CREATION_TOOLS.ELEMENT_COMMENT_THREAD,
  CREATION_TOOLS.ELEMENT_TABLE,
  CREATION_TOOLS.ELEMENT_DOCUMENT,
  CREATION_TOOLS.ELEMENT_CARD_HEADING,
  CREATION_TOOLS.ELEMENT_COLOR_SWATCH,
  CREATION_TOOLS.ELEMENT_SKETCH,
  CREATION_TOOLS.ELEMENT_LINK_AUDIO,
  CREATION_TOOLS.ELEMENT_LINK_VIDEO,
  CREATION_TOOLS.ELEMENT_LINK_MAP,
  CREATION_TOOLS.TOOL_IMAGE,
  CREATION_TOOLS.TOOL_UPLOAD_FILE,
  CREATION_TOOLS.TOOL_ANNOTATE,
  META_TOOLS.META_MORE,
];

export const DESKTOP_TOOLBAR_TYPE_PRIORITIES = [
  ToolbarListType.CREATE_ELEMENT,
  ToolbarListType.SELECTED,
  ToolbarListType.EDITING,
  ToolbarListType.EDITING_RANGE,
];

const isDesktopSupported = (tool: ToolbarToolDefinition) =>
  tool.appModeAvailability.includes(QuorvineApplicationMode.desktop);

export const getCreateElementTools = (user: ToolbarUser) =>
  isFeatureEnabledForUser(ExperimentId.aiAssistant, user)
    ? CREATE_ELEMENT_TOOLS_DEFAULT.toSpliced(
        CREATE_ELEMENT_TOOLS_DEFAULT.indexOf(CREATION_TOOLS.TOOL_IMAGE),
        0,
        CREATION_TOOLS.TOOL_AI_ASSISTANT,
      )
    : CREATE_ELEMENT_TOOLS_DEFAULT;

function getCreateElementToolbarTools(currentUser: ToolbarUser) {
  const primaryTools = getUserPrimaryElementTools(currentUser);
  return getCreateElementTools(currentUser).map((tool) =>
    tool.preferenceKey && !getHasToolPreferenceEnabled(primaryTools, tool.preferenceKey)
      ? { ...tool, collapseOrder: COLLAPSE_ORDER.ALWAYS }
      : tool,
  );
}

export function getDesktopBaseToolListItems(
  elementTypes: ReadonlySet<ElementType>,
  editorKey: string | null | undefined,
  currentUser: ToolbarUser,
): BaseToolLists {
  const getCommonTools = (getTools: GetToolsOfType) =>
    getElementTypeToolsIntersection(elementTypes, editorKey, getTools).filter(isDesktopSupported);

  return {
    [ToolbarListType.CREATE_ELEMENT]: getCreateElementToolbarTools(currentUser),
    [ToolbarListType.SELECTED]: getCommonTools(getSelectedTools),
    [ToolbarListType.EDITING]: getCommonTools(getEditingTools),
    [ToolbarListType.EDITING_RANGE]: getCommonTools(getEditingRangeTools),
  };
}
