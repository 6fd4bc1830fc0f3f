import { useAppSelector } from '#client/store/storeHooks.ts';
import { getIsFeatureEnabledForCurrentUser } from '#client/user/currentUserSelector.ts';
import { FOLDER_DEFAULT_TITLE, FOLDER_DISPLAY_NAME } from '#common/boards/boardConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ElementTool } from './ElementTool.tsx';

const getHasSidebar = getIsFeatureEnabledForCurrentUser(ExperimentId.favouritesSidebarPrototype);
const getFolderContent = () => ({ title: FOLDER_DEFAULT_TITLE });

/** Beside the sidebar, boards go by the name of folders. */
export function BoardTool({ item, currentBoardId }: Pick<ToolViewProps, 'item' | 'currentBoardId'>) {
  const isFolder = useAppSelector(getHasSidebar);

  return (
    <ElementTool
      toolName={ElementType.BOARD_TYPE}
      name={isFolder ? FOLDER_DISPLAY_NAME : item.name}
      iconName={isFolder ? 'element-folder' : undefined}
      elementType={ElementType.BOARD_TYPE}
      currentBoardId={currentBoardId}
      getDefaultContent={isFolder ? getFolderContent : undefined}
      selectOnCreate={item.toolSettings?.selectOnCreate}
      editOnCreate={item.toolSettings?.editOnCreate}
    />
  );
}
