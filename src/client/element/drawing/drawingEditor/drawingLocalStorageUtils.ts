import { localStorageService } from '#client/utils/services/localStorage/localStorage.ts';

export const DRAWING_STROKE_SIZE_KEY = 'quorvine.drawing.stroke-size';
export const DRAWING_COLOR_KEY = 'quorvine.drawing.color';
export const DRAWING_PREVIOUS_COLOR_KEY = 'quorvine.drawing.previous-color';

/** Forgets the user's choices on a sign-out. The previous colour outlasts it. */
export function clearDrawingLocalStorage() {
  localStorageService.removeItem(DRAWING_STROKE_SIZE_KEY);
  localStorageService.removeItem(DRAWING_COLOR_KEY);
}
