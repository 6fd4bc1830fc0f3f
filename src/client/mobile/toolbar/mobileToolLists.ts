import { getEditingRangeTools, getEditingTools, getSelectedTools } from '#common/elements/elementRegistry.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { isGuest } from '../../user/userUtil.ts';
import { CREATE_ELEMENT_TOOLBARS } from '../../workspace/toolbar/config/createElementToolbars.ts';
import { ARRANGEMENT_TOOLS } from '../../workspace/toolbar/config/toolDefinitions/toolbarArrangementToolConfig.ts';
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
      [CREATE_ELEMENT]: CREATE_ELEMENT_TOOLBARS.MOBILE,
      [SELECTED]: [
        ARRANGEMENT_TOOLS.MOBILE_OPEN,
        ARRANGEMENT_TOOLS.MOBILE_SELECT_MORE,
        ...getCommonTools(getSelectedTools),
      ],
      [EDITING]: getCommonTools(getEditingTools),
      [EDITING_RANGE]: getCommonTools(getEditingRangeTools),
      [ToolbarListType.MOBILE_UTILS]: [META_TOOLS.META_FAKE_TOOL],
      [ToolbarListType.MOBILE_GUEST_UTILS]: [META_TOOLS.META_FAKE_TOOL],
    },
  };
}
