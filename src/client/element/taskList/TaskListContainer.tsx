import { type CSSProperties, useEffect, useLayoutEffect, useRef } from 'react';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { useBooleanRatchet } from '../../utils/react/useBooleanRatchet.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { useColumnResizing } from '../column/useColumnResizing.ts';
import { Element } from '../Element.tsx';
import { ElementSheet } from '../ElementSheet.tsx';
import { finishEditingElement } from '../editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../resizing/ElementResizeHandle.tsx';
import { lazyTaskEditor } from '../task/editor/lazyTaskEditor.ts';
import { TaskDepthContext } from '../task/taskDepthContext.ts';
import { TaskListFeatureSuggestions } from './TaskListFeatureSuggestions.tsx';
import { TaskListTitle } from './TaskListTitle.tsx';
import { createNewTaskList } from './taskCreationActions.ts';
import { goToNextTask } from './taskListActions.ts';
import { useTaskListDropTarget } from './useTaskListDropTarget.ts';
import { useTaskRows } from './useTaskRows.ts';
import './TaskList.scss';

/** A to-do is edited while its list is selected. Whoever takes the list away ends that too. */
function useStopEditingWhenDeselected(isSelected: boolean, editedTaskId: string | undefined) {
  const dispatch = useAppDispatch();
  const wasSelected = useRef(isSelected);
  useLayoutEffect(() => {
    if (wasSelected.current && !isSelected && editedTaskId) dispatch(finishEditingElement(editedTaskId));
    wasSelected.current = isSelected;
  }, [dispatch, isSelected, editedTaskId]);
}

export function TaskListContainer(props: ElementContainerProps) {
  const { elementId, element, currentBoardId, gridSize, permissions, boardSection, inTrash } = props;
  const { isEditable, isSelected, isSingleSelected } = props;
  const dispatch = useAppDispatch();
  const nodeRef = useRef<HTMLDivElement>(null);
  const rows = useTaskRows(elementId, canWrite(permissions));
  const editedTaskId = useAppSelector((state) => {
    const editedId = getCurrentlyEditingId(state);
    return editedId ? rows.find(({ id }) => id === editedId)?.id : undefined;
  });
  const dropLine = useTaskListDropTarget(
    { listId: elementId, rows, gridSize, isEditable: isEditable && !inTrash },
    nodeRef,
  );
  const { tempSize, handleProps } = useColumnResizing(props);
  const showTitle = Boolean(getShowTitle(element));

  function addFirstTask() {
    unlessRefused(() => dispatch(createNewTaskList({ location: buildListLocation({ listId: elementId }) })));
  }

  function leaveTitle() {
    if (!dispatch(goToNextTask(elementId))) addFirstTask();
  }

  useStopEditingWhenDeselected(isSelected, editedTaskId);

  // The title is the list's own editor. Without one, editing the list means editing its first to-do.
  useLayoutEffect(() => {
    if (props.isEditing && !showTitle && !dispatch(goToNextTask(elementId))) dispatch(finishEditingElement(elementId));
  }, [dispatch, elementId, props.isEditing, showTitle]);

  useEffect(() => {
    if (isSingleSelected && isEditable) void lazyTaskEditor.load();
  }, [isSingleSelected, isEditable]);

  const isEditing = props.isEditing || !!editedTaskId;
  const mayBeAsked = isSingleSelected && isEditable;
  const hasBeenAsked = useBooleanRatchet(mayBeAsked);
  const placement = { currentBoardId, gridSize, permissions, boardSection, inTrash };

  return (
    <>
      <div ref={nodeRef}>
        <ElementSheet {...props} baseClass="TaskList" isEditing={isEditing} tempSize={tempSize}>
          {showTitle && <TaskListTitle {...props} onLeave={leaveTitle} />}
          {/* All rows are one flat run: a to-do keeps its editor, and its caret, when it changes its depth. */}
          <div className="task-rows">
            {rows.map(({ id, depth }) => (
              <TaskDepthContext key={id} value={depth}>
                <Element {...placement} elementId={id} />
              </TaskDepthContext>
            ))}
            {rows.length === 0 && isEditable && (
              <Button className="add-task" onMouseDown={stopEventPropagation} onClick={addFirstTask}>
                Add a task...
              </Button>
            )}
            {dropLine && (
              <div
                className="TaskDropLine"
                style={{ top: dropLine.top, '--task-depth': dropLine.depth } as CSSProperties}
              />
            )}
          </div>
          {shouldShowResizeHandle({ ...props, isEditing }) && <ElementResizeHandle {...handleProps} />}
        </ElementSheet>
      </div>
      {hasBeenAsked && <TaskListFeatureSuggestions {...props} rows={rows} isDue={mayBeAsked} />}
    </>
  );
}
