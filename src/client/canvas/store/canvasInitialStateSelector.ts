import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint } from '#common/maths/geometry/point.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

export const getCurrentBoardInitialCanvasOrigin = (state: RootState): Point | undefined =>
  asPoint(
    state
      .get('app')
      .get('canvas')
      .get('initialState')
      .get(getCurrentBoardId(state) ?? '')
      ?.get('canvasOrigin'),
  ) ?? undefined;
