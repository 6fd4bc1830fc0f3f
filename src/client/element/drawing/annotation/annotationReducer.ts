import type { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '#client/currentBoard/currentBoardIdConstants.ts';
import type { AnnotationAction } from './annotationActions.ts';
import { ANNOTATION_MODE_END, ANNOTATION_MODE_START } from './annotationConstants.ts';

type AnnotationState = { enabled: boolean; elementId?: string };

const initialState: AnnotationState = { enabled: false };

export function annotationReducer(
  state = initialState,
  action: AnnotationAction | ReturnType<typeof currentBoardIdSet>,
): AnnotationState {
  switch (action.type) {
    case ANNOTATION_MODE_START:
      return { enabled: true, elementId: action.elementId };
    case ANNOTATION_MODE_END:
    case CURRENT_BOARD_ID_SET:
      return initialState;
    default:
      return state;
  }
}
