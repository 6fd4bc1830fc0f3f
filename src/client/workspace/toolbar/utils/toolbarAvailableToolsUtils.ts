import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { hasPermission } from '#common/permissions/permissionUtil.ts';
import { hashString } from '#common/utils/hashString.ts';
import {
  type ToolbarList,
  ToolbarListType,
  type ToolbarSelection,
  type ToolbarSources,
  type ToolbarToolDefinition,
} from '../toolbarTypes.ts';

type Tools = readonly ToolbarToolDefinition[];
export type GetToolsOfType = (elementType: ElementType, editorKey?: string | null) => Tools;

const ALL_ELEMENT_TYPES_SET: ReadonlySet<ElementType> = new Set(Object.values(ElementType));

const SELECTION_LIST_TYPES: readonly ToolbarListType[] = [
  ToolbarListType.SELECTED,
  ToolbarListType.EDITING,
  ToolbarListType.EDITING_RANGE,
];

/** A list of such a type is shown even when it holds no tools. */
export const isToolbarListTypeAlwaysAvailable = (type: ToolbarListType) => !SELECTION_LIST_TYPES.includes(type);

export function getRequiredToolbarListType(defaultType: ToolbarListType, selection: ToolbarSelection): ToolbarListType {
  if (selection.editorKey)
    return selection.hasEditorSelection ? ToolbarListType.EDITING_RANGE : ToolbarListType.EDITING;
  return selection.selectedElements.isEmpty() ? defaultType : ToolbarListType.SELECTED;
}

/** In order of first appearance. */
export function getSelectedElementTypes(elements: Iterable<ImQVElement>): ReadonlySet<ElementType> {
  const types = new Set<ElementType>();
  for (const element of elements) {
    const type = getElementType(element);
    if (type && ALL_ELEMENT_TYPES_SET.has(type)) types.add(type);
  }
  return types;
}

/** The tools that all the types have, in the order and under the names that the first type gives them. */
export function getElementTypeToolsIntersection(
  elementTypes: ReadonlySet<ElementType>,
  editorKey: string | null | undefined,
  getTools: GetToolsOfType,
): Tools {
  const [first = [], ...others] = [...elementTypes].map((type) => getTools(type, editorKey));
  return first.filter(({ id }) => others.every((tools) => tools.some((tool) => tool.id === id)));
}

function getPriorityOrderedToolsForToolbarType(
  sources: ToolbarSources,
  type: ToolbarListType,
): { type: ToolbarListType; tools: Tools } {
  const { baseToolLists, toolbarTypePriorities } = sources;
  const tools = baseToolLists[type] ?? [];
  const fallbackType = toolbarTypePriorities[toolbarTypePriorities.indexOf(type) - 1];
  return tools.length === 0 && fallbackType
    ? getPriorityOrderedToolsForToolbarType(sources, fallbackType)
    : { type, tools };
}

function isToolAvailable(tool: ToolbarToolDefinition, selection: ToolbarSelection) {
  const { selectedElements, permissions } = selection;
  return (
    (selectedElements.size <= 1 || Boolean(tool.multiSelect)) &&
    (tool.availabilityPredicate?.(selection) ?? true) &&
    hasPermission(tool.permissionPredicate?.(selectedElements) ?? ACCESS_BITS.WRITE, permissions)
  );
}

export const getToolbarItemUID = (toolId: string, listId: string) => `${toolId}-${listId}`;

const getToolbarHash = (tools: Tools) => hashString(tools.map(({ id }) => id).join(''));

/** A type that declares no tools falls back to a less specific one; one whose tools are all filtered away does not. */
export function createToolbarList(
  requestedType: ToolbarListType,
  sources: ToolbarSources,
  selection: ToolbarSelection,
): ToolbarList {
  const { type, tools } = getPriorityOrderedToolsForToolbarType(sources, requestedType);
  const availableTools = tools.filter((tool) => isToolAvailable(tool, selection));
  const id = `list-${getToolbarHash(availableTools)}`;

  return {
    id,
    type,
    elementTypes: getSelectedElementTypes(selection.selectedElements),
    items: availableTools.map((tool) => ({ ...tool, uid: getToolbarItemUID(tool.id, id) })),
  };
}
