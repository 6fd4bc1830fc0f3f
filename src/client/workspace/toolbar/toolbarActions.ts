import type { ToolbarList } from './toolbarTypes.ts';

export const CURRENT_TOOLBAR_UPDATED = 'CURRENT_TOOLBAR_UPDATED';

/** The action names the list only: its tools hold views, and its selection may be thousands of records. */
export const currentToolbarUpdated = (currentToolbar?: Pick<ToolbarList, 'id' | 'type'>) =>
  ({ type: CURRENT_TOOLBAR_UPDATED, currentToolbar }) as const;
