/*
 * Names what code about elements has in common: action types, closed sets of string values, lists
 * of content keys and default sizes. Each value set is an `as const` object with a type derived
 * from its values, so a new entry widens the type by itself. The key lists are computed once,
 * while this module loads, so `contentFields.ts` has to be ready before it. Sizes are in grid
 * units and become stored pixels through the factor at the end.
 */
import { getKeysWith } from './contentFields.ts';

export const ELEMENT_CREATE = 'ELEMENT_CREATE';
export const ELEMENT_UPDATE = 'ELEMENT_UPDATE';
export const ELEMENT_DIFF_UPDATE = 'ELEMENT_DIFF_UPDATE';
export const ELEMENT_MOVE_MULTI = 'ELEMENT_MOVE_MULTI';
export const ELEMENT_MOVE_AND_UPDATE = 'ELEMENT_MOVE_AND_UPDATE';
export const ELEMENT_DELETE = 'ELEMENT_DELETE';
export const ELEMENT_SET_TYPE = 'ELEMENT_SET_TYPE';
/**
 * This action type and those below it are not in `ELEMENT_CHANGE_TYPES`, so a test against that
 * set passes them over. The set holds plain strings, and the compiler does not notice when a new
 * action type is left out of it.
 */
export const ELEMENT_UPDATE_ACL = 'ELEMENT_UPDATE_ACL';
export const ELEMENT_FORCE_LOAD = 'ELEMENT_FORCE_LOAD';
export const ELEMENT_CONVERT_TO_CLONE = 'ELEMENT_CONVERT_TO_CLONE';
export const ELEMENT_CONVERT_TO_CLONE_REVERT = 'ELEMENT_CONVERT_TO_CLONE_REVERT';
export const ELEMENT_LOCAL_DATA_SET = 'ELEMENT_LOCAL_DATA_SET';
export const ELEMENT_INDIVIDUAL_DUPLICATION = 'ELEMENT_INDIVIDUAL_DUPLICATION';
export const ELEMENT_DUPLICATE_CONTENTS = 'ELEMENT_DUPLICATE_CONTENTS';
export const ELEMENT_DUPLICATION_PROCESSING = 'ELEMENT_DUPLICATION_PROCESSING';
export const ELEMENT_DUPLICATION_COMPLETE = 'ELEMENT_DUPLICATION_COMPLETE';
export const ELEMENT_COUNT_INCREASE = 'ELEMENT_COUNT_INCREASE';
export const ELEMENT_COUNT_DECREASE = 'ELEMENT_COUNT_DECREASE';

/** The actions by which a user makes, changes, moves or removes elements. */
export const ELEMENT_CHANGE_TYPES: ReadonlySet<string> = new Set([
  ELEMENT_CREATE,
  ELEMENT_UPDATE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_DELETE,
  ELEMENT_SET_TYPE,
]);

export const ElementUpdateType = {
  REACTION: 'REACTION',
  TOGGLE_REACTION: 'TOGGLE_REACTION',
  DUE_DATE: 'DUE_DATE',
  TOGGLE_DUE_DATE: 'TOGGLE_DUE_DATE',
  TOGGLE_COMPLETION: 'TOGGLE_COMPLETION',
  ASSIGNMENT: 'ASSIGNMENT',
  TOGGLE_ASSIGNMENT: 'TOGGLE_ASSIGNMENT',
  TABLE: 'TABLE',
  COLOR_SPACE: 'COLOR_SPACE',
  CANVAS_ORIGIN: 'CANVAS_ORIGIN',
  DIFF_UPDATE_ERROR_RECOVERY: 'DIFF_UPDATE_ERROR_RECOVERY',
} as const;
/**
 * The type shares its name with the object, so one import brings both. It is the union of the
 * values; without `as const` it would widen to `string`.
 */
export type ElementUpdateType = (typeof ElementUpdateType)[keyof typeof ElementUpdateType];

export const ElementCreationSource = {
  TOOLBAR: 'TOOLBAR',
  SIDEBAR: 'SIDEBAR',
  DOUBLE_CLICK: 'DOUBLE_CLICK',
  CMD_ENTER: 'CMD_ENTER',
  QUICK_LINE: 'QUICK_LINE',
  GROUPING: 'GROUPING',
  CLIPPER: 'CLIPPER',
  FILE_UPLOAD_POPUP: 'FILE_UPLOAD_POPUP',
  IMAGE_UPLOAD_POPUP: 'IMAGE_UPLOAD_POPUP',
  IMAGE_SEARCH: 'IMAGE_SEARCH',
  AI_ASSISTANT: 'AI_ASSISTANT',
  MOBILE_UPLOAD: 'MOBILE_UPLOAD',
  SHARE_EXTENSION: 'share-extension',
} as const;
/**
 * The union holds values, not keys, and the two differ for `SHARE_EXTENSION`, whose value is
 * 'share-extension'.
 */
export type ElementCreationSource = (typeof ElementCreationSource)[keyof typeof ElementCreationSource];

export const ElementMoveOperation = {
  COLLISION: 'COLLISION',
  CONNECTION_TRASH: 'CONNECTION_TRASH',
  TASK: 'TASK',
} as const;
export type ElementMoveOperation = (typeof ElementMoveOperation)[keyof typeof ElementMoveOperation];

/**
 * `NONE` is a non-empty string and therefore truthy, so compare with it instead of testing for a
 * missing value.
 */
export const DropHoverType = {
  BOARD: 'BOARD',
  CANVAS: 'CANVAS',
  IMAGE: 'IMAGE',
  TRASH: 'TRASH',
  NONE: 'NONE',
} as const;
export type DropHoverType = (typeof DropHoverType)[keyof typeof DropHoverType];

export const ELEMENT_DISPLAY_MODES = {
  ICON_VIEW: 'ICON_VIEW',
  DETAIL_VIEW: 'DETAIL_VIEW',
} as const;
export type ElementDisplayMode = (typeof ELEMENT_DISPLAY_MODES)[keyof typeof ELEMENT_DISPLAY_MODES];

export const ELEMENT_DND_TYPE = 'ELEMENT';

export const RICH_TEXT_KEYS = getKeysWith('holds', 'RICH_TEXT');
export type RichTextKey = (typeof RICH_TEXT_KEYS)[number];

/**
 * The wider element type lets any string be looked up in the list without a cast.
 */
export const VERSIONABLE_CONTENT_KEYS: readonly string[] = getKeysWith('isVersioned', true);

// These sizes are in grid units.
export const ELEMENT_DEFAULT_WIDTH = 34;
export const ELEMENT_MIN_EDITABLE_WIDTH = 10;
export const DEFAULT_ICON_VIEW_WIDTH = 10;
/**
 * With the width above, an icon view of 10 by 14 units is 100 by 140 stored pixels.
 */
export const DEFAULT_ICON_VIEW_HEIGHT = 14;

/** Pixels per grid unit at which the pixel sizes in element content are stored, whatever grid is on screen. */
export const STORED_PIXELS_PER_GRID_UNIT = 10;
