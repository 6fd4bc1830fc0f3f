import { omit } from 'es-toolkit';
import { useEffect } from 'react';
import { getCanvasZoom } from '#client/canvas/store/canvasZoomSelector.ts';
import { clientPointToCanvasPoint } from '#client/canvas/utils/canvasCoordinates.ts';
import { getIsAnnotationModeEnabled } from '#client/element/drawing/annotation/annotationSelector.ts';
import { getCurrentBoardCanvasOrigin } from '#client/element/selectors/currentBoardSelector.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { reverseScale, translate } from '#common/maths/geometry/point.ts';
import { updateCursor } from '#common/users/liveCursor/liveCursorActions.ts';
import { CURSOR_TYPES } from '#common/users/liveCursor/liveCursorConstants.ts';
import { liveCollaborationStore } from '../liveCollaborationStore.ts';
import { trackLiveCursor } from './trackLiveCursor.ts';

function toBoardPoint(state: RootState, viewport: HTMLElement, clientPoint: Point) {
  const onDocument = clientPointToCanvasPoint(viewport, clientPoint, getCanvasZoom(state));
  return translate(getCurrentBoardCanvasOrigin(state), reverseScale(getGridSize(state), onDocument));
}

/** Tells the others on the board of this user's pointer. */
export function LiveCursorTracker({ viewport }: { viewport: HTMLElement }) {
  const { getState } = useAppStore();

  useEffect(
    () =>
      trackLiveCursor({
        eventListenerNode: viewport,
        cursorType: CURSOR_TYPES.POINTER,
        toBoardPoint: (clientPoint) => toBoardPoint(getState(), viewport, clientPoint),
        send(fields) {
          // An open drawing editor names the cursor after its tool.
          const sent = getIsAnnotationModeEnabled(getState()) ? omit(fields, ['cursorType']) : fields;
          liveCollaborationStore.dispatch(updateCursor({ ...sent, userId: getCurrentUserId(getState()) }));
        },
      }),
    [viewport, getState],
  );

  return null;
}
