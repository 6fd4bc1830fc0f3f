import { List } from 'immutable';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import {
  type ToolbarList,
  ToolbarListType,
  type ToolbarSelection,
  type ToolbarSources,
  type ToolbarState,
} from '../toolbarTypes.ts';
import {
  createToolbarList,
  getRequiredToolbarListType,
  isToolbarListTypeAlwaysAvailable,
} from './toolbarAvailableToolsUtils.ts';

export type ToolbarStackProps = {
  defaultToolbarType: ToolbarListType;
  selection: ToolbarSelection;
  /** Asked per selection, because a supporting list may be that of another element. */
  getSources: (selection: ToolbarSelection) => ToolbarSources;
  getParentTaskList: (task: ImQVElement) => ImQVElement | undefined;
};

function getParentTaskListSelection({ selection, getParentTaskList }: ToolbarStackProps): ToolbarSelection | undefined {
  const task = selection.selectedElements.every(isTask) ? selection.selectedElements.first() : undefined;
  const taskList = task && getParentTaskList(task);
  const id = getElementId(taskList);
  return taskList && id
    ? { ...selection, selectedElements: List([taskList]), selectedElementIds: List([id]) }
    : undefined;
}

/** The lists that belong beneath one of this type, bottom first. */
function createSupportingLists(type: ToolbarListType, props: ToolbarStackProps): ToolbarList[] {
  const create = (listType: ToolbarListType, selection = props.selection) =>
    createToolbarList(listType, props.getSources(selection), selection);

  if (type === ToolbarListType.EDITING_RANGE)
    return [create(ToolbarListType.SELECTED), create(ToolbarListType.EDITING)];
  if (type !== ToolbarListType.EDITING) return [];

  const parentSelection = getParentTaskListSelection(props);
  const selectedList = create(ToolbarListType.SELECTED);
  return parentSelection ? [selectedList, create(ToolbarListType.SELECTED, parentSelection)] : [selectedList];
}

const appendIfMissing = (lists: readonly ToolbarList[], list: ToolbarList) =>
  lists.some(({ id }) => id === list.id) ? lists : [...lists, list];

/** Puts the list that the selection asks for on top. Coming back to a list drops those above it. */
export function rebuildToolbarStack(stack: ToolbarState, props: ToolbarStackProps): ToolbarState {
  const { defaultToolbarType, selection, getSources } = props;
  const list = createToolbarList(
    getRequiredToolbarListType(defaultToolbarType, selection),
    getSources(selection),
    selection,
  );
  if (list.items.length === 0 && !isToolbarListTypeAlwaysAvailable(list.type)) return stack;

  const lists = createSupportingLists(list.type, props).reduce(appendIfMissing, stack.toolbars);
  const index = lists.findIndex(({ id }) => id === list.id);
  const beneath = index < 0 ? lists : lists.slice(0, index);
  return { focusIndex: beneath.length, toolbars: [...beneath, { ...list, capturedState: selection }] };
}
