import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { useObserveWindowSize } from '../../../utils/dom/useObserveWindowSize.ts';
import { globalGridSizeSelector } from '../../../utils/grid/gridSizeSelector.ts';

const MARGIN_SHARE = 0.1;
/** In grid units. */
const TOOLBAR_ROOM = 8.3;
const MIN_HEIGHT = 100;

/** The width in pixels at which a frame fills a modal, with the toolbar and a caption below it. */
export function useFrameWidth(frame: Size, captionHeight = 0) {
  const [width, height] = useObserveWindowSize();
  const gridSize = useAppSelector(globalGridSizeSelector);
  const margin = MARGIN_SHARE * Math.min(width, height);
  const freeHeight = Math.max(MIN_HEIGHT, height - 2 * margin - TOOLBAR_ROOM * gridSize - captionHeight);
  return Math.min(width - 2 * margin, (freeHeight * frame.width) / frame.height);
}
