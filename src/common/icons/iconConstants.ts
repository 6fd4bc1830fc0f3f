export const BoardIconType = { STRING: 'string', SVG: 'svg' } as const;
export type BoardIconType = (typeof BoardIconType)[keyof typeof BoardIconType];

export const ICONS_ROUTE = 'icons';
export const ICON_SEARCH_COUNT = 32;
/** Marks a search whose text is the whole title of a board. */
export const TITLE_ICON_QUERY = 'title';

export const ELEMENT_ICON_SEARCH_START = 'ELEMENT_ICON_SEARCH_START';
export const ELEMENT_ICON_SEARCH_COMPLETE = 'ELEMENT_ICON_SEARCH_COMPLETE';
export const ELEMENT_ICON_SEARCH_FAILURE = 'ELEMENT_ICON_SEARCH_FAILURE';
