import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isOutOfSight } from '../../../../element/dnd/elementDropActions.ts';
import { preloadTaskEditing } from '../../../../element/taskList/loadableTaskViews.ts';
import { createNewTaskList } from '../../../../element/taskList/taskCreationActions.ts';
import { useAppStore } from '../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ElementTool } from './ElementTool.tsx';

export function TaskListTool({ item, currentBoardId }: ToolViewProps) {
  const { dispatch, getState } = useAppStore();

  function create({ location }: { location: ElementLocation }) {
    const edit = !isOutOfSight(getState(), location);
    dispatch(createNewTaskList({ location, edit, creationSource: ElementCreationSource.TOOLBAR }));
  }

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
