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

function getSelectedParentTaskList({ selection, getParentTaskList }: ToolbarStackProps) {
  const task = selection.selectedElements.every(isTask) ? selection.selectedElements.first() : undefined;
  return task && getParentTaskList(task);
}

const ensureRequiredToolbarExists = (lists: readonly ToolbarList[], required: ToolbarList) =>
  lists.some(({ id }) => id === required.id) ? lists : [...lists, required];

/** Puts those lists that belong beneath one of this type on top of the given ones, where they are missing. */
function ensureSupportingToolbarListsExist(
  lists: readonly ToolbarList[],
  type: ToolbarListType,
  props: ToolbarStackProps,
) {
  const { SELECTED, EDITING, EDITING_RANGE } = ToolbarListType;
  const ensure = (present: readonly ToolbarList[], listType: ToolbarListType, selection = props.selection) =>
    ensureRequiredToolbarExists(present, createToolbarList(listType, props.getSources(selection), selection));

  if (type === EDITING_RANGE) return ensure(ensure(lists, SELECTED), EDITING);
  if (type !== EDITING) return lists;

  const withSelected = ensure(lists, SELECTED);
  const taskList = getSelectedParentTaskList(props);
  const id = getElementId(taskList);
  if (!taskList || !id) return withSelected;
  const selection = { ...props.selection, selectedElements: List([taskList]), selectedElementIds: List([id]) };
  return ensure(withSelected, SELECTED, selection);
}

/** Puts the list that the selection asks for on top. Coming back to a list drops those above it. */
export function rebuildToolbarStack(stack: ToolbarState, props: ToolbarStackProps): ToolbarState {
  const { defaultToolbarType, selection, getSources } = props;
  const list = createToolbarList(
    getRequiredToolbarListType(defaultToolbarType, selection),
    getSources(selection),
    selection,
  );
  // The lists above the first would go on acting on what was selected before.
  if (list.items.length === 0 && !isToolbarListTypeAlwaysAvailable(list.type))
    return { focusIndex: 0, toolbars: stack.toolbars.slice(0, 1) };

  const lists = ensureSupportingToolbarListsExist(stack.toolbars, list.type, props);
  const index = lists.findIndex(({ id }) => id === list.id);
  const beneath = index < 0 ? lists : lists.slice(0, index);
  return { focusIndex: beneath.length, toolbars: [...beneath, { ...list, capturedState: selection }] };
}
