import { ELEMENT_FILTER_CLEAR, ELEMENT_FILTER_SET, type ElementFilter } from './elementFilterConstants.ts';

export const setElementFilter = (elementFilter: ElementFilter) =>
  ({ type: ELEMENT_FILTER_SET, elementFilter }) as const;
export const clearElementFilter = () => ({ type: ELEMENT_FILTER_CLEAR }) as const;

export type ElementFilterAction = ReturnType<typeof setElementFilter | typeof clearElementFilter>;
