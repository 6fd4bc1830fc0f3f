import { getEditingRangeTools, getEditingTools, getSelectedTools } from '#common/elements/elementRegistry.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { isGuest } from '../../user/userUtil.ts';
import { CREATION_TOOLS } from '../../workspace/toolbar/config/toolDefinitions/toolbarCreationToolConfig.ts';
import { META_TOOLS } from '../../workspace/toolbar/config/toolDefinitions/toolbarMetaToolConfig.ts';
import {
  ToolbarListType,
  type ToolbarSelection,
  type ToolbarSources,
  type ToolbarToolDefinition,
  type ToolbarUser,
} from '../../workspace/toolbar/toolbarTypes.ts';
import {
  type GetToolsOfType,
  getElementTypeToolsIntersection,
  getSelectedElementTypes,
} from '../../workspace/toolbar/utils/toolbarAvailableToolsUtils.ts';

const { CREATE_ELEMENT, SELECTED, EDITING, EDITING_RANGE } = ToolbarListType;

/** In pixels. */
export const MOBILE_TOOLBAR_HEIGHT = { primary: 78, secondary: 56 };

const CREATE_ELEMENT_TOOLS_MOBILE = [
  CREATION_TOOLS.ELEMENT_CARD,
  CREATION_TOOLS.ELEMENT_LINK,
  CREATION_TOOLS.ELEMENT_TASK_LIST,
  CREATION_TOOLS.ELEMENT_BOARD,
  CREATION_TOOLS.ELEMENT_COLUMN,
  CREATION_TOOLS.ELEMENT_COMMENT_THREAD,
  CREATION_TOOLS.ELEMENT_LINE,
  CREATION_TOOLS.ELEMENT_COLOR_SWATCH,
  CREATION_TOOLS.ELEMENT_DOCUMENT,
  CREATION_TOOLS.ELEMENT_CARD_HEADING,
];

export const getToolbarLevel = (type: ToolbarListType) =>
  type === EDITING || type === EDITING_RANGE ? 'secondary' : 'primary';

export const getDefaultToolbarType = (user: ToolbarUser) =>
  isGuest(user) ? ToolbarListType.MOBILE_GUEST : ToolbarListType.MOBILE_TABS;

const isMobileSupported = (tool: ToolbarToolDefinition) =>
  tool.appModeAvailability.includes(QuorvineApplicationMode.mobile);

export function getMobileToolbarSources({
  selectedElements,
  editorKey,
  currentUser,
}: ToolbarSelection): ToolbarSources {
  const elementTypes = getSelectedElementTypes(selectedElements);
  const getCommonTools = (getTools: GetToolsOfType) =>
    getElementTypeToolsIntersection(elementTypes, editorKey, getTools).filter(isMobileSupported);

  return {
    toolbarTypePriorities: [getDefaultToolbarType(currentUser), SELECTED, EDITING, EDITING_RANGE],
    baseToolLists: {
      [CREATE_ELEMENT]: CREATE_ELEMENT_TOOLS_MOBILE,
      [SELECTED]: getCommonTools(getSelectedTools),
      [EDITING]: getCommonTools(getEditingTools),
      [EDITING_RANGE]: getCommonTools(getEditingRangeTools),
      [ToolbarListType.MOBILE_UTILS]: [META_TOOLS.META_FAKE_TOOL],
      [ToolbarListType.MOBILE_GUEST_UTILS]: [META_TOOLS.META_FAKE_TOOL],
    },
  };
}
