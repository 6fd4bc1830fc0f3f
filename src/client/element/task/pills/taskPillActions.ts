import { closePopupsMatching, openPopup } from '#client/components/popupPanel/popupActions.ts';
import type { PopupStayOpenPredicate } from '#client/components/popupPanel/popupConstants.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { ELEMENT_MOVE_MULTI, ElementUpdateType } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  getShowAssignments,
  getShowDueDate,
  getTaskAssignment,
  type TaskAssignment,
  type TaskDueDate,
} from '#common/tasks/taskContent.ts';
import { getReminderTimestamp } from '#common/tasks/taskReminders.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { finishEditingElement, startEditingElement } from '../../editing/currentlyEditingActions.ts';
import { getCurrentlyEditingEditorId } from '../../editing/currentlyEditingSelector.ts';
import { getSpecificEditorId } from '../../editing/elementEditorUtils.ts';
import { deselectAllElements } from '../../selection/selectionActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { isOnlyParentTaskListSelected } from '../../taskList/taskListSelector.ts';
import { editTask } from '../taskActions.ts';

export type PillKind = 'due-date' | 'assignment';

const POPUP_PREFIX = 'task-';
const NO_DUE_DATE = { dueDate: null, hasDueDateTime: false, dueReminder: null, dueReminderTimestamp: null };

/** The assignees of a to-do are numbered, though it has only one. */
export const getPillPopupId = (kind: PillKind, id: string) =>
  `${POPUP_PREFIX}${kind}-${id}${kind === 'assignment' ? '-0' : ''}`;

/** The popup stays open through moves: a pill that appears makes its list taller, which moves the neighbours. */
const outlastsMoves: PopupStayOpenPredicate = (_popups, { type }) => type === ELEMENT_MOVE_MULTI;

/** Opens a pill's popup. The to-do stays the edited element meanwhile, under an editor id of the popup's. */
export const openPillPopup =
  (kind: PillKind, id: string): AppThunk =>
  (dispatch, getState) => {
    const popupId = getPillPopupId(kind, id);
    dispatch(closePopupsMatching({ predicateFn: (other) => other !== popupId && other.startsWith(POPUP_PREFIX) }));
    if (!isOnlyParentTaskListSelected(getState(), id)) dispatch(deselectAllElements());
    dispatch(startEditingElement({ id, editorId: getSpecificEditorId(id, kind), editorKey: ElementType.TASK_TYPE }));
    dispatch(openPopup(popupId, outlastsMoves));
  };

let questionedId: string | undefined;

/** Opens the list of people for an "@" that was typed at the end of a to-do. */
export const openAssignmentByTyping =
  (id: string): AppThunk =>
  (dispatch) => {
    questionedId = id;
    dispatch(openPillPopup('assignment', id));
  };

/** Whether the list of people that has just opened stands for an "@" in the text. Answers once. */
export function takeTypedQuestion(id: string) {
  const isTyped = questionedId === id;
  questionedId = undefined;
  return isTyped;
}

export const closePillPopup = (kind: PillKind, id: string) =>
  closePopupsMatching({ predicateFn: (popupId) => popupId === getPillPopupId(kind, id) });

/** Leads back to the to-do's text if its list is in hand. Leaves alone whatever has begun to be edited since. */
export const returnFocusFromPillPopup =
  (kind: PillKind, id: string): AppThunk =>
  (dispatch, getState) => {
    if (getCurrentlyEditingEditorId(getState()) !== getSpecificEditorId(id, kind)) return;
    dispatch(isOnlyParentTaskListSelected(getState(), id) ? editTask({ id }) : finishEditingElement(id));
  };

const TOGGLES = {
  'due-date': {
    updateType: ElementUpdateType.TOGGLE_DUE_DATE,
    key: 'dueDate',
    getChanges: (showDueDate: boolean) => ({ showDueDate, ...NO_DUE_DATE }),
  },
  assignment: {
    updateType: ElementUpdateType.TOGGLE_ASSIGNMENT,
    key: 'assignments',
    getChanges: (showAssignments: boolean) => ({ showAssignments, assignments: null }),
  },
} as const;

/** Shows or hides a pill, and empties it in both cases. What others have put into it, unseen here, stays. */
export const setPillShown =
  (kind: PillKind, id: string, isShown: boolean): AppThunk =>
  (dispatch, getState) => {
    const { updateType, key, getChanges } = TOGGLES[kind];
    const expected = { changes: { [key]: getContentField(getElements(getState()).get(id), key) ?? null } };
    dispatch(updateElement({ id, updateType, changes: getChanges(isShown), expected }));
  };

export const IS_PILL_SHOWN = { 'due-date': getShowDueDate, assignment: getShowAssignments };

let savePicked: (() => void) | undefined;

/** Tells how to store what is picked in an open popup, which does so itself only as it closes. */
export function setOpenPicker(save: () => void) {
  savePicked = save;
  return () => {
    if (savePicked === save) savePicked = undefined;
  };
}

export const removePill =
  (kind: PillKind, id: string): AppThunk =>
  (dispatch, getState) => {
    // An undo can bring back only what has been stored.
    savePicked?.();
    if (IS_PILL_SHOWN[kind](getElements(getState()).get(id))) dispatch(setPillShown(kind, id, false));
    dispatch(closePillPopup(kind, id));
  };

export const togglePill =
  (kind: PillKind, id: string): AppThunk =>
  (dispatch, getState) => {
    if (IS_PILL_SHOWN[kind](getElements(getState()).get(id))) return dispatch(removePill(kind, id));
    dispatch(setPillShown(kind, id, true));
    dispatch(openPillPopup(kind, id));
  };

export const getDueDateContent = (due: TaskDueDate) => ({
  showDueDate: true,
  ...due,
  dueReminderTimestamp: getReminderTimestamp(due),
});

export const setElementDueDate = (id: string, due: TaskDueDate) =>
  updateElement({ id, updateType: ElementUpdateType.DUE_DATE, changes: getDueDateContent(due) });

export const assignTask =
  (id: string, assignee: Pick<TaskAssignment, 'assigneeId' | 'assigneeName'>): AppThunk =>
  (dispatch, getState) => {
    const task = getElements(getState()).get(id);
    if (getShowAssignments(task) && getTaskAssignment(task)?.assigneeId === assignee.assigneeId) return;

    const assignment = { ...assignee, assignerId: getCurrentUserId(getState()), assigmentTimestamp: getCurrentTime() };
    const changes = { showAssignments: true, assignments: [assignment] };
    dispatch(updateElement({ id, updateType: ElementUpdateType.ASSIGNMENT, changes }));
  };
