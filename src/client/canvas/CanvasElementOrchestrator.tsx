import { useEffect, useState, useSyncExternalStore } from 'react';
import { shallowEqual } from 'react-redux';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIdSet } from '../element/selection/selectedElementsSelector.ts';
import { parentIdMapSelector } from '../element/selectors/elementGraphSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { AttachModeType } from '../utils/dnd/attachMode/attachModeConstants.ts';
import { attachModeHoveredElementIdSelector, attachModeTypeSelector } from '../utils/dnd/draggingSelector.ts';
import { globalGridSizeSelector } from '../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardPermissions } from '../utils/permissions/permissionsSelector.ts';
import { CanvasElement } from './CanvasElement.tsx';
import { getJoinedElements } from './layout/lineSpan.ts';
import { createStacker } from './layout/stacking.ts';
import { createMountedElementsWatcher } from './layout/watchMountedElements.ts';
import { NoteSketches } from './sketch/NoteSketches.tsx';
import { getCanvasZoom } from './store/canvasZoomSelector.ts';
import { useDropAnimation } from './useDropAnimation.ts';

type OrchestratorProps = { boardId: string; viewport: HTMLElement };

/** An element that takes the end of a line stays where it is: raised, it would cover that line. */
const getAttachHostId = (state: RootState) =>
  attachModeTypeSelector(state) === AttachModeType.LINE_EDGE ? null : attachModeHoveredElementIdSelector(state);

function useSortIndexMap(elements: ImQVElement[]) {
  // What a line joins decides what it covers. It counts out of view too, or a scroll would change that.
  const joined = useAppSelector(
    (state) => elements.filter(isLine).flatMap((line) => getJoinedElements(getElements(state), line)),
    shallowEqual,
  );
  const raisedId = useAppSelector((state) => getCurrentlyEditingId(state) ?? getAttachHostId(state));
  const selectedIds = useAppSelector(getSelectedElementIdSet);
  const parentIdMap = useAppSelector(parentIdMapSelector);
  const [stack] = useState(createStacker);
  return stack([...elements, ...joined], { raisedId, selectedIds, parentIdMap });
}

/** Draws the elements in and around the view. Mount it once the viewport has been scrolled to its place. */
export function CanvasElementOrchestrator({ boardId, viewport }: OrchestratorProps) {
  const store = useAppStore();
  const [watcher] = useState(() => createMountedElementsWatcher(store, boardId, viewport));
  const { elements, sketches } = useSyncExternalStore(watcher.subscribe, watcher.getShown);
  const gridSize = useAppSelector(globalGridSizeSelector);
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const sortIndexMap = useSortIndexMap(elements);
  const zoom = useAppSelector(getCanvasZoom);

  // The grid size and the zoom change what is in view without a scroll.
  useEffect(() => watcher.followView(), [watcher, gridSize, zoom]);
  useDropAnimation();

  // Views stand in the order of their ids, so restacking moves no node: a moved one loses its focus and its drag.
  const views = getElementIds(elements)
    .toSorted()
    .map((id) => (
      <CanvasElement
        key={id}
        elementId={id}
        sortIndex={sortIndexMap.get(id)}
        currentBoardId={boardId}
        gridSize={gridSize}
        permissions={permissions}
      />
    ));

  return (
    <>
      {sketches.length > 0 && <NoteSketches boxes={sketches} gridSize={gridSize} />}
      {views}
    </>
  );
}
