import { useEffect, useMemo, useState } from 'react';
import { useLiveZoomScale } from '#client/canvas/zoom/useLiveZoomScale.ts';
import { IconLight } from '#client/components/icons/Icon.tsx';
import { DEBUG_TOOLS } from '#client/debug/debugConstants.ts';
import { debugToolProperty } from '#client/debug/debugStateSelector.ts';
import type { LiveDrawingState } from '#client/element/drawing/liveDrawing/liveDrawingReducer.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getUserFromUserIdSelector } from '#client/user/usersSelector.ts';
import { getFirstName } from '#client/user/userUtil.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { CURSOR_STATUS, CURSOR_TYPES } from '#common/users/liveCursor/liveCursorConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getRemoteUserIdsAlreadyShowingActivity } from '../../remoteSelectedElementsSelector.ts';
import { useLiveCollaborationSelector } from '../liveCollaborationStore.ts';
import { liveCursorSelector, type PlacedCursor } from './liveCursorSelector.ts';
import './LiveCursorDisplay.scss';

const CURSOR_VIEWS = {
  [CURSOR_TYPES.POINTER]: { className: 'LiveCursorTypePointer', icon: 'cursor-remote-select' },
  [CURSOR_TYPES.PEN]: { className: 'LiveCursorTypePen', icon: 'cursor-remote-pen' },
  [CURSOR_TYPES.ERASER]: { className: 'LiveCursorTypeEraser', icon: 'cursor-remote-eraser' },
} as const;

/** After that, a pointer would only lie on what others read. */
const REST_TIME = 30 * SECOND;

function useIsResting({ x, y }: Point) {
  const [isResting, setIsResting] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsResting(true), REST_TIME);
    return () => {
      clearTimeout(timer);
      setIsResting(false);
    };
  }, [x, y]);
  return isResting;
}

function LiveCursorView({ cursor, isSelecting }: { cursor: PlacedCursor; isSelecting: boolean }) {
  const gridSize = useAppSelector(getGridSize);
  const name = useAppSelector((state) => getFirstName(getUserFromUserIdSelector(state, cursor)));
  const zoomScale = useLiveZoomScale();
  const showsState = useAppSelector(debugToolProperty(DEBUG_TOOLS.LIVE_CURSOR, 'showCursorState'));
  const isAway = useIsResting(cursor) || cursor.status === CURSOR_STATUS.HIDE;
  const { className, icon } = CURSOR_VIEWS[cursor.cursorType ?? CURSOR_TYPES.POINTER];

  return (
    <div
      className={classNames('LiveCursor', { away: isAway, selecting: isSelecting })}
      // A cursor keeps its size on screen, whatever the zoom.
      style={{ translate: `${cursor.x * gridSize}px ${cursor.y * gridSize}px`, scale: `${1 / zoomScale}` }}
    >
      <div className={classNames('cursor', className)}>
        <IconLight name={icon} />
        <div className="LiveCursorNameTag">
          {name}
          {showsState && ` ${cursor.status} ${cursor.x.toFixed(1)}, ${cursor.y.toFixed(1)}`}
        </div>
      </div>
    </div>
  );
}

/** An element that somebody draws in is not merely selected: its strokes show who is at work on it. */
function getSelectingUserIds(
  activity: ReturnType<typeof getRemoteUserIdsAlreadyShowingActivity>,
  drawings: LiveDrawingState,
) {
  const drawnIds = new Set([...drawings.values()].map(({ editedDrawingId }) => editedDrawingId));
  return new Set(activity.filter(([, id]) => !drawnIds.has(id)).map(([userId]) => userId));
}

/** `translation` is the point of the board's plane, in pixels, at which the surface has its top left corner. */
export function LiveCursorDisplay({ translation }: { translation: Point }) {
  const cursors = useLiveCollaborationSelector(liveCursorSelector);
  const activity = useAppSelector(getRemoteUserIdsAlreadyShowingActivity);
  const drawings = useLiveCollaborationSelector((state) => state.get('liveDrawing'));
  const selectingUserIds = useMemo(() => getSelectingUserIds(activity, drawings), [activity, drawings]);

  return (
    <div className="LiveCursorDisplay" style={{ translate: `${-translation.x}px ${-translation.y}px` }} aria-hidden>
      {cursors.map((cursor) => (
        <LiveCursorView key={cursor.userId} cursor={cursor} isSelecting={selectingUserIds.has(cursor.userId)} />
      ))}
    </div>
  );
}
