export const ELEMENT_FILTER_SET = 'ELEMENT_FILTER_SET';
export const ELEMENT_FILTER_CLEAR = 'ELEMENT_FILTER_CLEAR';

export const ELEMENT_FILTER_TYPES = { SEARCH: 'SEARCH' } as const;
export const ELEMENT_FILTER_CONTEXTS = { SEARCH: 'search', TEMPLATE: 'template' } as const;

export type ElementFilter = {
  type?: keyof typeof ELEMENT_FILTER_TYPES;
  query?: string;
  /** The elements to select and scroll to. */
  ids?: readonly string[];
  context?: string;
};
