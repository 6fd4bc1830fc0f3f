/*
 * Builds the toolbar buttons for a selected task: two that toggle a pill and two that change the
 * task's depth. Factories make the components once, at module level, and each click goes through
 * onSelectedTask. That thunk looks up the task, saves the active editor and then runs the button's
 * action.
 */
import { saveActiveEditor } from '#client/components/documentEditor/store/activeEditorActions.ts';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import {
  getPillPopupId,
  IS_PILL_SHOWN,
  type PillKind,
  togglePill,
} from '#client/element/task/pills/taskPillActions.ts';
import { indentTask, unindentTask } from '#client/element/taskList/taskListActions.ts';
import {
  isIndentTaskToolDisabledSelector,
  isUnindentTaskToolDisabledSelector,
} from '#client/element/taskList/taskListSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import {
  getSelectedTaskIdSelector,
  getSelectedTaskSelector,
} from '#client/workspace/toolbar/selector/selectionToolsSelector.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { RichTextTool } from '../editorTools/RichTextTool.tsx';

const onSelectedTask =
  (act: (taskId: string) => AppThunk): AppThunk =>
  (dispatch, getState) => {
    // The id is read before the save, so the action gets the task that was selected at the click,
    // whatever the save changes. The editor is saved even when no task is selected; only the
    // action is left out then.
    const taskId = getSelectedTaskIdSelector(getState());
    dispatch(saveActiveEditor());
    if (taskId) dispatch(act(taskId));
  };

const createPillTool = (kind: PillKind, iconName: IconName) =>
  function PillTool({ item }: ToolViewProps) {
    const dispatch = useAppDispatch();
    const isActive = useAppSelector((state) => IS_PILL_SHOWN[kind](getSelectedTaskSelector(state)));
    // The popup's id contains the task's id, so the button counts as open only for the selected
    // task's own popup.
    const isOpen = useAppSelector((state) =>
      popupOpenSelector(getPillPopupId(kind, getSelectedTaskIdSelector(state) ?? ''))(state),
    );
    const onClick = () => dispatch(onSelectedTask((id) => togglePill(kind, id)));
    return <RichTextTool className="AssignUserTool" {...{ item, iconName, isActive, isOpen, onClick }} />;
  };

/**
 * The disabled state comes from the same selectors for the whole toolbar, so the action itself is
 * dispatched without another check here.
 */
const createDepthTool = (move: typeof indentTask, isDisabled: (state: RootState) => boolean, iconName: IconName) =>
  function DepthTool({ item }: ToolViewProps) {
    const dispatch = useAppDispatch();
    const disabled = useAppSelector(isDisabled);
    return <RichTextTool {...{ item, iconName, disabled }} onClick={() => dispatch(onSelectedTask(move))} />;
  };

export const DueDateTool = createPillTool('due-date', 'toolbar-due-date');
export const AssignUserTool = createPillTool('assignment', 'toolbar-assign');
export const IndentTaskTool = createDepthTool(indentTask, isIndentTaskToolDisabledSelector, 'toolbar-indent');
export const UnindentTaskTool = createDepthTool(unindentTask, isUnindentTaskToolDisabledSelector, 'toolbar-unindent');
