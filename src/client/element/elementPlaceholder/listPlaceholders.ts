import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getDefaultCanvasElementSize } from '../../canvas/layout/defaultElementSize.ts';
import { syncedMeasurements } from '../../components/measurementsStore/syncedMeasurements.ts';

/** As many children as fill a window. */
const INITIAL_RENDER_SIZE = 20;

const REMEMBERED_LIST_LIMIT = 100;

function createListPlaceholders() {
  const heights = new Map<string, number>();
  const visibleIds = new Set<string>();

  function saveHeight(id: string) {
    const measurement = syncedMeasurements[id];
    if (measurement) heights.set(id, measurement.height);
  }

  return {
    onElementVisibilityChange(id: string, isVisible: boolean) {
      if (isVisible) return void visibleIds.add(id);
      visibleIds.delete(id);
      saveHeight(id);
    },

    /** Saves the heights. Call it while the children are still mounted: their measurements go with them. */
    saveElementRenderState: () => visibleIds.forEach(saveHeight),

    /** The height in pixels: as the child was last seen, else an estimate. */
    getPlaceholderHeight: (element: ImQVElement, gridSize: number) =>
      heights.get(getElementId(element) ?? '') ?? getDefaultCanvasElementSize(element).height * gridSize,

    /** The size of a first batch that reaches to where the list was left. */
    getInitialRenderSize: (ids: readonly string[]) =>
      Math.max(INITIAL_RENDER_SIZE, ids.findLastIndex((id) => visibleIds.has(id)) + 1),

    /**
     * A guess until the browser reports what is in view. The neighbours speak for a child that has just been dropped.
     */
    isInitiallyVisible: (ids: readonly string[], index: number) =>
      index < INITIAL_RENDER_SIZE || [index - 1, index, index + 1].some((near) => visibleIds.has(ids[near] ?? '')),
  };
}

export type ListPlaceholders = ReturnType<typeof createListPlaceholders>;

/** The list that was asked for longest ago comes first. */
const placeholdersByListId = new Map<string, ListPlaceholders>();

/** What a list knows of the children that it does not draw. It outlives the view, so that coming back does not jump. */
export function getListPlaceholders(listId: string) {
  const placeholders = placeholdersByListId.get(listId) ?? createListPlaceholders();
  placeholdersByListId.delete(listId);
  placeholdersByListId.set(listId, placeholders);

  const [oldestId = listId] = placeholdersByListId.keys();
  if (placeholdersByListId.size > REMEMBERED_LIST_LIMIT) placeholdersByListId.delete(oldestId);
  return placeholders;
}
