export const BOARD_DISPLAY_NAME = 'Board';
export const BOARD_DEFAULT_TITLE = 'New Board';
export const FOLDER_DISPLAY_NAME = 'Folder';
export const FOLDER_DEFAULT_TITLE = 'New Folder';
export const BOARD_ID_TRASH_APPEND = '-trash';
export const CURRENT_BOARD_HEADER_TITLE_EDITOR_KEY = 'CURRENT_BOARD_TITLE';

/** The query key for the elements to select and bring into view on a board. */
export const FILTER_IDS_QUERY_KEY = 'filter_ids';

export const BOARD_CANVAS_ORDER_LOAD = 'BOARD_CANVAS_ORDER_LOAD';

/** Where in its parent an element sits. `INBOX` stands for every list: also the children of columns and to-do lists. */
export const BoardSection = {
  CANVAS: 'CANVAS',
  INBOX: 'INBOX',
  TRASH: 'TRASH',
  DELETED: 'DELETED',
  ATTACHED: 'ATTACHED',
  QUICK_NOTES: 'QUICK_NOTES',
  FAVOURITES: 'Favourites',
} as const;
export type BoardSection = (typeof BoardSection)[keyof typeof BoardSection];

export const RootBoardType = {
  WORKSPACE: 'WORKSPACE',
  TEMPLATES: 'TEMPLATES',
  QUICK_NOTES: 'QUICK_NOTES',
  SHARED: 'SHARED',
  ARCHIVE: 'ARCHIVE',
  FAVOURITES: 'FAVOURITES',
} as const;
export type RootBoardType = (typeof RootBoardType)[keyof typeof RootBoardType];

export const ROOT_BOARD_TITLES: Record<RootBoardType, string> = {
  WORKSPACE: 'Home',
  TEMPLATES: 'Templates',
  QUICK_NOTES: 'Quick notes',
  SHARED: 'Shared With you',
  ARCHIVE: 'Archive',
  FAVOURITES: 'Favourites',
};

export const InboxState = {
  OPEN: 'OPEN',
  CLOSED: 'CLOSED',
} as const;
export type InboxState = (typeof InboxState)[keyof typeof InboxState];
