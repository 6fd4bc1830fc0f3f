import { ELEMENT_DEFAULT_WIDTH } from '../../elements/elementConstants.ts';

export const SKETCH_DISPLAY_NAME = 'Sketch';
export const SKETCH_DISPLAY_NAME_PLURAL = 'Sketches';
export const SKETCH_DEFAULT_WIDTH = ELEMENT_DEFAULT_WIDTH;
export const SKETCH_DEFAULT_HEIGHT = 20.9;
