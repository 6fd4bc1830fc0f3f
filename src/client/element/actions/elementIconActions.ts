import {
  ELEMENT_ICON_SEARCH_COMPLETE,
  ELEMENT_ICON_SEARCH_FAILURE,
  ELEMENT_ICON_SEARCH_START,
} from '#common/icons/iconConstants.ts';

// These actions only mark the element in this client. The icon that is found is stored by an ordinary update.
export const iconSearchStarted = (id: string) => ({ type: ELEMENT_ICON_SEARCH_START, id }) as const;
export const iconSearchCompleted = (id: string) => ({ type: ELEMENT_ICON_SEARCH_COMPLETE, id }) as const;
export const iconSearchFailed = (id: string) => ({ type: ELEMENT_ICON_SEARCH_FAILURE, id }) as const;

export type ElementIconSearchAction = ReturnType<
  typeof iconSearchStarted | typeof iconSearchCompleted | typeof iconSearchFailed
>;
