/**
 * Names the tag names, pointer types and touch types that code compares with.
 */
export const DOM_TAG_NAMES = { HTML: 'HTML', DIV: 'DIV', SPAN: 'SPAN' } as const;
export const DOM_POINTER_TYPES = { MOUSE: 'mouse', PEN: 'pen', TOUCH: 'touch' } as const;
export const SAFARI_DOM_TOUCH_TYPES = { DIRECT: 'direct', STYLUS: 'stylus' } as const;
