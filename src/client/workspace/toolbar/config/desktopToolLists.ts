/*
 * Puts together the desktop toolbar's tools for each state: creating, selected, editing and
 * editing a range. The creation list depends on the user alone, while the other three depend on
 * the element types and the editor key. All four are worked out on every call, and choosing
 * between them is left to the caller.
 */
import { getEditingRangeTools, getEditingTools, getSelectedTools } from '#common/elements/elementRegistry.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { type BaseToolLists, ToolbarListType, type ToolbarToolDefinition, type ToolbarUser } from '../toolbarTypes.ts';
import { getHasToolPreferenceEnabled, getUserPrimaryElementTools } from '../utils/primaryToolsUtils.ts';
import { type GetToolsOfType, getElementTypeToolsIntersection } from '../utils/toolbarAvailableToolsUtils.ts';
import { getCreateElementToolbarTools } from './createElementToolbars.ts';
import { COLLAPSE_ORDER } from './toolbarToolConfigConstants.ts';

export const DESKTOP_TOOLBAR_TYPE_PRIORITIES = [
  ToolbarListType.CREATE_ELEMENT,
  ToolbarListType.SELECTED,
  ToolbarListType.EDITING,
  ToolbarListType.EDITING_RANGE,
];

const isDesktopSupported = (tool: ToolbarToolDefinition) =>
  tool.appModeAvailability.includes(QuorvineApplicationMode.desktop);

/** The creation tools, with those that the user has not chosen under "More". */
function getCreateElementTools(currentUser: ToolbarUser): ToolbarToolDefinition[] {
  const primaryTools = getUserPrimaryElementTools(currentUser);
  // A tool with a preference key that the user has not enabled is copied with a new collapse
  // order, since the definitions are shared and must not be altered. Tools without such a key pass
  // through unchanged.
  return getCreateElementToolbarTools(currentUser).map((tool) =>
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
  // Keeps the tools common to the selected types, then drops those not meant for desktop.
  const getCommonTools = (getTools: GetToolsOfType) =>
    getElementTypeToolsIntersection(elementTypes, editorKey, getTools).filter(isDesktopSupported);

  return {
    [ToolbarListType.CREATE_ELEMENT]: getCreateElementTools(currentUser),
    [ToolbarListType.SELECTED]: getCommonTools(getSelectedTools),
    [ToolbarListType.EDITING]: getCommonTools(getEditingTools),
    [ToolbarListType.EDITING_RANGE]: getCommonTools(getEditingRangeTools),
  };
}
