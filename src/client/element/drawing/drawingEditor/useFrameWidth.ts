import { useAppSelector } from '#client/store/storeHooks.ts';
import { useObserveWindowSize } from '#client/utils/dom/useObserveWindowSize.ts';
import { globalGridSizeSelector } from '#client/utils/grid/gridSizeSelector.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';

const MARGIN_SHARE = 0.1;
/** What a modal keeps free on a phone, in pixels. The paper is small enough there as it is. */
const PHONE_MARGIN = 24;
const MAX_PHONE_SIDE = 480;
/** The room for the toolbar, in grid units. */
const TOOLBAR_ROOM = 8.3;
const MIN_HEIGHT = 100;

/** The width in pixels at which a frame fills a modal, with the toolbar and a caption below it, and room at its sides. */
export function useFrameWidth(frame: Size, captionHeight = 0, sideRoom = 0) {
  const [width, height] = useObserveWindowSize();
  const gridSize = useAppSelector(globalGridSizeSelector);
  const shortSide = Math.min(width, height);
  const margin = shortSide < MAX_PHONE_SIDE ? PHONE_MARGIN : MARGIN_SHARE * shortSide;
  const freeHeight = Math.max(MIN_HEIGHT, height - 2 * margin - TOOLBAR_ROOM * gridSize - captionHeight);
  return Math.min(width - 2 * margin - sideRoom, (freeHeight * frame.width) / frame.height);
}
