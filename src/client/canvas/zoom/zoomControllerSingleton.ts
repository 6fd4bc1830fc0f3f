import type { ZoomController } from './zoomController.ts';

/** The zoom of the canvas that is shown, for the controls outside it. */
export const zoomControllerSingleton: { current?: ZoomController } = {};
