import type { CreationProps } from '#client/element/dnd/creationDragActions.ts';
import { preloadTaskEditing } from '#client/element/taskList/loadableTaskViews.ts';
import { createNewTaskList } from '#client/element/taskList/taskCreationActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ElementTool } from './ElementTool.tsx';

export function TaskListTool({ item, currentBoardId }: ToolViewProps) {
  const dispatch = useAppDispatch();

  const create: CreationProps['customOnDrop'] = ({ location, isInSight: edit }) =>
    dispatch(createNewTaskList({ location, edit, creationSource: ElementCreationSource.TOOLBAR }));

  return (
    <div onPointerEnter={preloadTaskEditing}>
      <ElementTool
        toolName={ElementType.TASK_LIST_TYPE}
        name={item.name}
        elementType={ElementType.TASK_LIST_TYPE}
        currentBoardId={currentBoardId}
        customOnDrop={create}
      />
    </div>
  );
}
