import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { collisionDetectionManager } from '../../components/collision/collisionDetectionManager.ts';
import { List } from '../../list/List.tsx';
import type { ListProps } from '../../list/listTypes.ts';
import { OrchestratedList } from '../../list/OrchestratedList.tsx';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import type { DraggedSize } from '../resizing/resizeGesture.ts';
import { getElementCardWidthGU } from '../utils/elementUtil.ts';
import { columnCanDrop } from './columnDropTarget.ts';

const INITIAL_RENDER_SIZE = 20;

type ColumnOrchestratedListProps = ElementViewProps &
  Pick<ListProps, 'childElementIds' | 'isPresentational' | 'isEditable' | 'createShortcutCard'> &
  Partial<Pick<ElementContainerProps, 'setIsBatchedRenderInProgress'>> & { tempSize?: DraggedSize };

const keepShiftingNeighbours = () => collisionDetectionManager.enableCollisionDetectionTemporarily();

export function ColumnOrchestratedList(props: ColumnOrchestratedListProps) {
  const { elementId, element, currentBoardId, childElementIds, isPresentational, isEditable } = props;
  const { gridSize, permissions, boardSection, inTrash, isPreview } = props;
  const { createShortcutCard, setIsBatchedRenderInProgress } = props;
  const parentWidthGU = getElementCardWidthGU(props);

  return (
    <OrchestratedList
      childElementIds={childElementIds}
      initialRenderSize={isPresentational ? Infinity : INITIAL_RENDER_SIZE}
      // A column that this user has just expanded goes on pushing its neighbours until its last child is drawn.
      beforeRenderBatch={collisionDetectionManager.temporarilyEnabled ? keepShiftingNeighbours : undefined}
      onOrchestrationStart={() => setIsBatchedRenderInProgress?.(true)}
      onOrchestrationEnd={() => setIsBatchedRenderInProgress?.(false)}
    >
      {(idsToDraw) => (
        <List
          {...{ element, currentBoardId, isPresentational, isEditable, createShortcutCard }}
          listId={elementId}
          childElementIds={idsToDraw}
          inListClass={IN_LIST_MODE.IN_LIST_COLUMN}
          listElementProps={{ gridSize, permissions, boardSection, inTrash, isPreview, parentWidthGU }}
          listCanDropFn={columnCanDrop}
        />
      )}
    </OrchestratedList>
  );
}
