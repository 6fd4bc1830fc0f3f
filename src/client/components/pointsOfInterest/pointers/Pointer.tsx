import { classNames } from '#client/utils/classNames.ts';
import type { Margins, Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { PoiType } from '../pointsOfInterest.ts';
import type { Pointer as PointerRecord } from './pointerTypes.ts';
import { getPointerPositions } from './utils/getPointerPositions.ts';

/** In grid units, as in the style sheet. */
const HEIGHT = 2.6;
const LARGE_WIDTH = 3.4;
const MARGIN = 1.8;

const NOUNS = { [PoiType.search]: ['match', 'matches'], [PoiType.activity]: ['change', 'changes'] } as const;

const PointerArrow = ({ rotation }: { rotation: number }) => (
  <span className="PointerArrow pointer-rotator" style={{ rotate: `${rotation}rad` }} />
);

type PointerProps = {
  pointer: PointerRecord;
  /** Where pointers may stand. */
  layerRect: Margins;
  /** The layer's own place in the scroll area. */
  origin: Point;
  gridSize: number;
  onFollow: (targetRect: Rect) => void;
};

export function Pointer({ pointer, layerRect, origin, gridSize, onFollow }: PointerProps) {
  const { poiType, data, targetRect, targetPoint } = pointer;
  const isLarge = data.count > 9;
  const { contentPosition, arrowRotation } = getPointerPositions({
    targetPoint,
    targetRect,
    pointerRect: { width: (isLarge ? LARGE_WIDTH : HEIGHT) * gridSize, height: HEIGHT * gridSize },
    layerRect,
    margin: MARGIN * gridSize,
  });
  return (
    <button
      type="button"
      className={classNames('Pointer clickable pointer-positioner', { large: isLarge })}
      aria-label={`${data.count} ${NOUNS[poiType][data.count === 1 ? 0 : 1]} out of view`}
      style={{ left: contentPosition.left - origin.x, top: contentPosition.top - origin.y }}
      onClick={() => onFollow(targetRect)}
    >
      <PointerArrow rotation={arrowRotation} />
      {data.count}
    </button>
  );
}
