import type { ComponentType, MouseEventHandler } from 'react';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import type { InListMode } from '#common/inList/listTypes.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import type { CellSelectionRange } from '#common/table/tableTypes.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import type { CREATION_TOOLS } from '../workspace/toolbar/config/toolDefinitions/toolbarCreationToolConfig.ts';
import type { WorkspaceSection } from '../workspace/workspaceConstants.ts';
import type { ElementFeature } from './feature/elementFeatureConstants.ts';

/** Where an element is drawn and for whom, as told by the canvas or list that draws it. */
export type ElementPlacementProps = {
  elementId: string;
  currentBoardId: string;
  gridSize: number;
  permissions?: PermissionValue;
  /** The kind of the surrounding list. Not set on a canvas. */
  inList?: InListMode;
  inTrash?: boolean;
  /** The part of the workspace; the canvas, when not set. */
  boardSection?: WorkspaceSection;
  /** The width of the surrounding column, in grid units. */
  parentWidthGU?: number;
  /** Whether this is the read-only copy that follows a drag. */
  isDragPreview?: boolean;
  /** Whether this is the copy that a presentation shows enlarged in front of the board. */
  isFocusedForegroundElement?: boolean;
  /** Whether the element is drawn read-only, and measured. */
  isPreview?: boolean;
};

/** What every view of an element type receives, and all that its read-only view receives. */
export type ElementViewProps = ElementPlacementProps & { element: ImQVElement };

/** What this user is doing with an element. */
export type ElementInteractionState = {
  isSelected: boolean;
  /** Whether the element is selected, and nothing else is or is about to be. */
  isSingleSelected: boolean;
  isEditing: boolean;
  isEditingChild: boolean;
  isEditable: boolean;
  isLocked: boolean;
  /** Whether somebody else has the element selected. */
  isRemotelySelected: boolean;
  /** Whether somebody else has it selected and is not idle: a click then neither selects nor edits it. */
  isRemotelyActive: boolean;
  /** The phrase of a search that has found this element, to be marked in its texts. */
  filterQuery?: string;
  isResizing: boolean;
  /** Whether the element was duplicated in this session, and not changed since. */
  isFreshCopy?: boolean;
  /** The active editor's id while it belongs to this element, else null: editing elsewhere redraws nothing here. */
  currentEditorId: string | null;
  currentEditorKey: string | null;
};

export type StartEditingOptions = {
  editorId: string;
  editorKey: string;
  inputType?: string;
  /** Where the caret goes, as a point of the window. */
  editorFocusClientCoords?: Point;
};

/** Handlers to be spread on the node that counts as the element for the pointer. */
export type ElementEvents = Record<'onMouseDown' | 'onClick' | 'onDoubleClick' | 'onContextMenu', MouseEventHandler>;

/** The handlers keep their identity for as long as the element is drawn. */
export type ElementHandlers = {
  elementEvents: ElementEvents;
  /** Selects as the event's modifier keys ask. Without an event, it selects this element alone. */
  selectThisElement: (event?: Parameters<MouseEventHandler>[0]) => void;
  /** Starts editing, except for a viewer who may not edit, or while somebody else is at work on the element. */
  startEditing: (options: StartEditingOptions) => void;
  /** `keepSelection` says that a key ended the edit: the keyboard then stays with the element. */
  stopEditing: (options?: { keepSelection?: boolean }) => void;
};

/** What the interactive view of an element type receives. */
export type ElementContainerProps = ElementViewProps &
  ElementInteractionState &
  ElementHandlers & {
    /** Tells that the view draws its children in batches: out of sight, it is not skipped until all are drawn. */
    setIsBatchedRenderInProgress: (isInProgress: boolean) => void;
  };

/** A type whose views are fetched on first use registers this for each editor that is typed into at once. */
export type EarlyTyping = {
  /** Which elements of the type have the editor, and under which id. Absent means every one. */
  appliesTo?: (element: MaybeElement, editorId?: string) => boolean;
  /** Loads what stores the text when editing ends before the views have come. A table is told its selected cells. */
  loadSave: () => Promise<(id: string, typed: string, cells?: CellSelectionRange[]) => AppThunk<unknown>>;
};

declare module '#common/elements/elementRegistry.ts' {
  interface ElementViewTypes {
    container: ComponentType<ElementContainerProps>;
    presentational: ComponentType<ElementViewProps> & { preload?: () => Promise<unknown> };
    features: readonly ElementFeature[];
    tooltip: string;
    earlyTyping: EarlyTyping;
    creationTool: keyof typeof CREATION_TOOLS;
  }
}
