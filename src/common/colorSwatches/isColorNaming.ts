import type { ElementContent } from '../elements/elementModel.ts';

/** A swatch that is named after its new colour gets both at once. Such a name is nobody's text, and is merged with none. */
export const isColorNaming = ({ color, caption }: ElementContent = {}) => !!color && !!caption;
