import type { Map } from 'immutable';
import type { Action } from '#common/actions/actionTypes.ts';
import { DRAG_START } from '../../utils/dnd/draggingConstants.ts';

export const POPUP_OPEN = 'POPUP_OPEN';
export const POPUP_CLOSE = 'POPUP_CLOSE';
export const POPUP_TOGGLE = 'POPUP_TOGGLE';

/** Popups that exist once per element make ids of their own, so an id is any text. */
export const PopupId = {
  ADD_USERS_ADDITIONAL: 'add-users-additional',
  USER: 'user',
  ELECTRON_UPDATE_REQUIRED: 'electronUpdateRequired',
  SEARCH: 'search',
  EXPORT: 'export',
  HELP: 'help',
  NOTIFICATIONS: 'notifications',
  PUSH_SUGGESTION: 'push-suggestion',
  QUICK_NOTES: 'quickNotes',
  ELEMENT_CREATE: 'element-create',
  FILE_UPLOAD: 'fileUpload',
  IMAGE: 'image',
  ALIGNMENT: 'alignment',
  DISTRIBUTE: 'distribute',
  COLOR: 'color',
  ICON: 'icon',
  HYPERLINK: 'hyperlink',
  EXPORT_DOCUMENT: 'export-document',
  REMOTE_USERS: 'remoteUsers',
  INSPIRATION: 'inspiration',
  NOTIFICATION: 'notification',
  GUEST_SETTINGS: 'guest-settings',
  IMAGE_SEARCH: 'image-search',
  TRASH: 'trash',
  CURRENT_BOARD_MENU: 'current-board-menu',
  HEADER_EDITORS: 'header-editors',
  SHARE_MODAL_EDITORS: 'share-modal-editors',
  PUBLISHED_VIEWERS: 'published-viewers',
  DARK_MODE_SUGGESTION: 'dark-mode-suggestion',
  TOOLBAR_ERROR_INFO: 'toolbar-error-info',
  COLOR_DISPLAY: 'color-display',
  LINE_WEIGHT: 'lineWeight',
  REACTION_TOOL: 'reaction-tool',
  BLOCK_STYLE: 'block-style',
  BREADCRUMB_TRUNCATE_MENU: 'breadcrumb-truncate-menu',
  VIEW: 'view',
  EXPORT_BOARD: 'export-board',
  AI_ASSISTANT: 'ai-assistant',
  FORMULA_DROPDOWN: 'formula-dropdown',
  CELL_TYPE: 'cell-type',
  TABLE_CELL_ALIGNMENT_TOOL: 'table-cell-alignment-tool',
  CELL_TYPE_FORMATTING_OPTIONS: 'cell-type-formatting-options',
  TABLE_DATE_TIME_PICKER: 'table-date-time-picker',
  ARCHIVE: 'archive',
  SHARED_WITH_YOU: 'shared-with-you',
} as const;

export const PopupSection = {
  INTERNAL: 'INTERNAL',
  HEADER: 'HEADER',
  TOOLBAR: 'TOOLBAR',
  MODAL_HEADER: 'MODAL_HEADER',
} as const;
export type PopupSection = keyof typeof PopupSection;

export const POPUPS_BY_SECTION: Record<PopupSection, readonly string[]> = {
  INTERNAL: [PopupId.ADD_USERS_ADDITIONAL],
  HEADER: [
    PopupId.USER,
    PopupId.ELECTRON_UPDATE_REQUIRED,
    PopupId.SEARCH,
    PopupId.EXPORT,
    PopupId.HELP,
    PopupId.NOTIFICATIONS,
    PopupId.PUSH_SUGGESTION,
    PopupId.QUICK_NOTES,
    PopupId.VIEW,
    // The sidebar opens these two at the same place as the others.
    PopupId.ARCHIVE,
    PopupId.SHARED_WITH_YOU,
  ],
  TOOLBAR: [
    PopupId.ELEMENT_CREATE,
    PopupId.FILE_UPLOAD,
    PopupId.IMAGE,
    PopupId.ALIGNMENT,
    PopupId.DISTRIBUTE,
    PopupId.COLOR,
    PopupId.ICON,
    PopupId.HYPERLINK,
  ],
  MODAL_HEADER: [PopupId.EXPORT_DOCUMENT],
};

export const ARROW_DIR = { none: 'none', top: 'top', bottom: 'bottom', left: 'left', right: 'right' } as const;
export type ArrowDir = keyof typeof ARROW_DIR;

export const POPUP_TRIGGER_CLASS = 'PopupTrigger';
export const getPopupIdTriggerClass = (popupId: string) => `popup-trigger-${popupId}`;

/** A popup is open when its id is a key. An entry that came from the other process has lost its predicate. */
export type ActivePopups = Map<string, PopupStayOpenPredicate | null>;

/** Whether a popup stays open when an action would close all. Runs inside the reducer. */
export type PopupStayOpenPredicate = (activePopups: ActivePopups, action: Action) => boolean;

export const DEFAULT_POPUP_PREDICATE: PopupStayOpenPredicate = (_activePopups, action) => action.type === DRAG_START;
