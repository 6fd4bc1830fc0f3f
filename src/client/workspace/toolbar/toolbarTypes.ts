import type { List } from 'immutable';
import type { ComponentType } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import type { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import type { getCurrentUser } from '../../user/currentUserSelector.ts';
import type { GridSizeName } from '../../utils/grid/gridConstants.ts';

export const ToolbarListType = {
  CREATE_ELEMENT: 'create-element',
  SELECTED: 'selected',
  EDITING: 'editing',
  EDITING_RANGE: 'editing-range',
  MOBILE_TABS: 'mobile-tabs',
  MOBILE_UTILS: 'mobile-utils',
  MOBILE_GUEST: 'mobile-guest',
  MOBILE_GUEST_UTILS: 'mobile-guest-utils',
} as const;
export type ToolbarListType = (typeof ToolbarListType)[keyof typeof ToolbarListType];

export type ToolbarUser = ReturnType<typeof getCurrentUser>;
export type ToolbarSizeName = Exclude<GridSizeName, 'mobile'>;

/** What the user has in hand. It decides which list is built, and which tools are in it. */
export type ToolbarSelection = {
  selectedElements: List<ImQVElement>;
  selectedElementIds: List<string>;
  selectedChildElements: List<ImQVElement>;
  currentUser: ToolbarUser;
  permissions: PermissionValue;
  editorKey?: string | null;
  /** Whether the editor holds a range of text. */
  hasEditorSelection: boolean;
};

/** The same for all tools of a list. The selection is the one for which the list was built, not the live one. */
export type ToolListProps = ToolbarSelection & { currentBoardId: string; gridSizeName: ToolbarSizeName };

export type ToolViewProps = ToolListProps & { item: ToolbarItem };

export type ToolSettings = {
  /** More tool: the tools that did not fit, and how many of them stand in one column. */
  items?: readonly ToolbarItem[];
  groupSize?: number;
  /** Creation tools. */
  elementType?: ElementType;
  selectOnCreate?: boolean;
  editOnCreate?: boolean;
  focusInputEditorType?: string;
  /** Text style tool: it offers headings and the like above the colours. */
  showBlockStyleTools?: boolean;
};

export type ToolbarToolDefinition = {
  /** Unique across all tables. A copy under another name is still the same tool. */
  id: string;
  name?: string;
  tooltipText?: string;
  shortcut?: readonly string[];
  /** In pixels, without the room between tools. */
  height?: Record<ToolbarSizeName, number>;
  collapseOrder?: number;
  /** The tool is dropped when it collapses, rather than moved into the More tool. */
  collapseBehavior?: 'hide';
  /** Its key among the user's primary tools. Unless chosen there, the tool stands in the More tool. */
  preferenceKey?: string;
  component?: ComponentType<ToolViewProps>;
  toolSettings?: ToolSettings;
  appModeAvailability: readonly QuorvineApplicationMode[];
  /** The tool stays while several elements are selected. */
  multiSelect?: boolean;
  availabilityPredicate?: (selection: ToolbarSelection) => boolean;
  /** The access bits that the tool needs; `WRITE` without it. */
  permissionPredicate?: (selectedElements: List<ImQVElement>) => number | undefined;
};

/** A tool in one list. Its `uid` also names its popup, so the same tool in two lists has two. */
export type ToolbarItem = ToolbarToolDefinition & { uid: string };

export type ToolbarList = {
  /** The same for the same tools in the same order. */
  id: string;
  type: ToolbarListType;
  elementTypes: ReadonlySet<ElementType>;
  items: readonly ToolbarItem[];
  /** A list that was only put in to support another has none. */
  capturedState?: ToolbarSelection;
};

export type ToolbarState = { focusIndex: number; toolbars: readonly ToolbarList[] };

export type BaseToolLists = Partial<Record<ToolbarListType, readonly ToolbarToolDefinition[]>>;

/** What a toolbar cuts its lists from. */
export type ToolbarSources = {
  baseToolLists: BaseToolLists;
  /** Least specific first: a type without tools falls back to the one before it. */
  toolbarTypePriorities: readonly ToolbarListType[];
};

declare module '#common/elements/elementRegistry.ts' {
  interface ElementViewTypes {
    tool: ToolbarToolDefinition;
  }
}
