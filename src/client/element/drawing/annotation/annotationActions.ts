/*
 * Turns annotation mode on and off. Starting checks the platform and the permissions, then clears
 * away popups, the current editing and the selection, and dispatches the plain start action last.
 * Ending has no conditions.
 */
import { closeAllPopupsIfRequired } from '#client/components/popupPanel/popupActions.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { canGiveFeedback } from '#common/permissions/permissionUtil.ts';
import { finishCurrentEditing } from '../../editing/currentlyEditingActions.ts';
import { deselectAllElements } from '../../selection/selectionActions.ts';
import { ANNOTATION_MODE_END, ANNOTATION_MODE_START } from './annotationConstants.ts';

/**
 * Not exported, so that other modules start the mode through the checks in `startAnnotationMode`.
 */
const annotationModeStart = (elementId?: string) => ({ type: ANNOTATION_MODE_START, elementId }) as const;

/** Closes the editor, which saves its strokes as it goes. */
export const endAnnotationMode = () => ({ type: ANNOTATION_MODE_END }) as const;

export type AnnotationAction = ReturnType<typeof annotationModeStart | typeof endAnnotationMode>;

/** Opens the editor over the board: for one annotation, or without an id for new ones. */
export const startAnnotationMode =
  ({ elementId }: { elementId?: string } = {}): AppThunk =>
  (dispatch, getState) => {
    if (selectIsMobileAppMode(getState()) || !canGiveFeedback(getCurrentBoardPermissions(getState()))) return;
    dispatch(closeAllPopupsIfRequired());
    dispatch(finishCurrentEditing());
    // This has to come before the mode begins, since the editor ends the mode as soon as it finds
    // anything selected.
    dispatch(deselectAllElements());
    dispatch(annotationModeStart(elementId));
  };
