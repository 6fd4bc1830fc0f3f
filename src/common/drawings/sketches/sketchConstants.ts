import { ELEMENT_DEFAULT_WIDTH } from '../../elements/elementConstants.ts';

export const SKETCH_DISPLAY_NAME = 'Sketch';
export const SKETCH_DISPLAY_NAME_PLURAL = 'Sketches';
export const SKETCH_DEFAULT_WIDTH = ELEMENT_DEFAULT_WIDTH;
const SKETCH_DEFAULT_HEIGHT = 20.9;
export const SKETCH_DEFAULT_ASPECT_RATIO = SKETCH_DEFAULT_WIDTH / SKETCH_DEFAULT_HEIGHT;
export const SKETCH_MIN_SIZE = { width: 4, height: 4 };

/** A hundred units of the frame make one grid unit of a new sketch. */
export const SKETCH_DEFAULT_FRAME = { width: SKETCH_DEFAULT_WIDTH * 100, height: 2090 };
