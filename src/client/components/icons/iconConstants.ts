/**
 * Names the three icon sizes, which also key the icon chains.
 */
export const ICON_SIZES = { SMALL: 'SMALL', MEDIUM: 'MEDIUM', LARGE: 'LARGE' } as const;

export type IconSize = (typeof ICON_SIZES)[keyof typeof ICON_SIZES];
