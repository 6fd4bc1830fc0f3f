import { type MouseEvent, use, useRef } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { canReact } from '#common/permissions/permissionUtil.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { saveActiveEditor, saveWritingApart } from '../../components/documentEditor/store/activeEditorActions.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { getIsTouchSelector } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { keepToItself } from '../../utils/react/controlEvents.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { useElementDragSource } from '../dnd/useElementDragSource.ts';
import { getMainEditorId } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { isAttemptingMultiSelect } from '../selection/selectionUtils.ts';
import { enterTaskLines, moveTaskToTrash } from '../taskList/taskListActions.ts';
import { isInDraggedTask, isOnlyParentTaskListSelected } from '../taskList/taskListSelector.ts';
import { Task } from './Task.tsx';
import { TaskPresentational } from './TaskPresentational.tsx';
import { editTask, toggleTaskCompletion } from './taskActions.ts';
import { TaskDepthContext } from './taskDepthContext.ts';

type ButtonProps = { elementId: string; className: string };

function TaskDragHandle({ elementId, className }: ButtonProps) {
  const nodeRef = useRef<HTMLDivElement>(null);
  useElementDragSource({ elementId, nodeRef, canDrag: true });
  return (
    <div ref={nodeRef} className={classNames('TaskDragHandle task-utility-button', className)}>
      <Icon name="task-drag" />
    </div>
  );
}

function TaskTrashButton({ elementId, className }: ButtonProps) {
  const dispatch = useAppDispatch();

  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    dispatch(saveActiveEditor());
    dispatch(moveTaskToTrash({ elementId }));
  }

  return (
    <Button
      className={classNames('TaskTrashButton', className)}
      aria-label="Delete to-do"
      onMouseDown={keepToItself}
      onClick={handleClick}
    >
      <Icon name="task-trash" />
    </Button>
  );
}

function TaskInList(props: ElementContainerProps & { depth: number }) {
  const { elementId: id, element, isEditable } = props;
  const { dispatch, getState } = useAppStore();

  const isCarried = useAppSelector((state) => isInDraggedTask(state, element));
  const isTouch = useAppSelector(getIsTouchSelector);
  const isEditingText = props.currentEditorId === getMainEditorId({ element });
  const buttonClassName = classNames({
    'display-on-hover': !isTouch,
    'display-always': isTouch && isEditingText,
    'display-none': isTouch && !isEditingText,
  });

  const handlers = {
    /** A click starts editing only in the list that is in hand. In any other it goes on, and selects the list. */
    onClick(event: MouseEvent) {
      if (props.isLocked || isAttemptingMultiSelect(event) || !isOnlyParentTaskListSelected(getState(), id)) return;
      event.stopPropagation();
      dispatch(editTask({ id, caret: getClientPoint(event) }));
    },
    /** A press beside the text takes the focus from it. */
    onMouseDown: props.stopEditing,
    onCheckboxClick() {
      dispatch(saveWritingApart());
      dispatch(toggleTaskCompletion(id));
    },
    saveContent(textContent: RichText, transactionId?: number) {
      dispatch(updateElement({ id, changes: { textContent }, transactionId }));
    },
    saveTypedLines: (typed: string) => dispatch(enterTaskLines(id, typed)),
  };

  return (
    <Task
      canReact={canReact(props.permissions)}
      {...props}
      domId={props.isFocusedForegroundElement ? undefined : getDomElementId(id)}
      handlers={isEditable ? handlers : undefined}
      isEditingText={isEditingText}
      isCarried={isCarried}
    >
      {isEditable && <TaskDragHandle elementId={id} className={buttonClassName} />}
      {isEditable && <TaskTrashButton elementId={id} className={buttonClassName} />}
    </Task>
  );
}

function LoneTask(props: ElementContainerProps) {
  const nodeRef = useRef<HTMLDivElement>(null);
  useElementDragSource({ elementId: props.elementId, nodeRef, canDrag: props.isEditable });
  return (
    <div ref={nodeRef}>
      <TaskPresentational {...props} />
    </div>
  );
}

export function TaskContainer(props: ElementContainerProps) {
  const depth = use(TaskDepthContext);
  return depth === undefined ? <LoneTask {...props} /> : <TaskInList {...props} depth={depth} />;
}
