import type { Action, ActionFlags } from '../actions/actionTypes.ts';
import type { ElementDuplication } from '../api/elementsApi.ts';
import type { TextBases } from '../documentEditor/merge/textBases.ts';
import type { TextEdits } from '../documentEditor/merge/textEdits.ts';
import type { TableEdit } from '../table/tableTypes.ts';
import type {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_DUPLICATE_CONTENTS,
  ELEMENT_FORCE_LOAD,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ELEMENT_UPDATE_ACL,
  ElementCreationSource,
  ElementMoveOperation,
  ElementUpdateType,
} from './elementConstants.ts';
import type { ElementAcl, ElementContent, ElementLocation, ElementMeta } from './elementModel.ts';
import type { ELEMENTS_RESET_SCORES } from './elementsConstants.ts';
import type { ElementType } from './elementTypes.ts';
import type { ElementScore } from './listOrderScores/listPlacement.ts';

/** Laid over an element's content key by key. Null is a value: undefined would not survive the way as JSON. */
export type ElementChanges = ElementContent;

export type VersionStamp = NonNullable<ActionFlags['meta']>;

/** The boards that a change concerns; the service adds them when it relays the change. */
type ElementActivity = { boardId?: string; sourceBoardId?: string; destinationBoardId?: string };

type ElementActionOf<Type extends string, Fields> = ActionFlags & {
  type: Type;
  timestamp?: number;
  activity?: ElementActivity;
} & Fields;

/** These fields stand on a change that was made on a clone and readdressed to its original. */
type CloneRouting = { isCloneUpdate?: boolean; cloneId?: string; recalculateChannels?: boolean };

export type ElementCreateAction = ElementActionOf<
  typeof ELEMENT_CREATE,
  {
    id: string;
    elementType: ElementType;
    location: ElementLocation;
    content?: ElementContent;
    meta?: ElementMeta;
    /** The access list counts in the sender's store only: the service writes its own. */
    acl?: ElementAcl;
    creationSource?: ElementCreationSource;
    /** Set for a new board, which has no contents to fetch. */
    markAsFetched?: boolean;
    /** Set by undoing a deletion or redoing a creation. An element that is there already counts as it is stored. */
    isReturn?: boolean;
  }
>;

/**
 * What an undo or redo expects to find, as does any other edit that brings more than its user has touched. What others
 * have put there instead stays.
 */
type Expected = { changes?: ElementChanges; location?: ElementLocation; elementType?: ElementType };

/** An edit of a table says only what has changed: `changes.tableContent` would be all of it. */
export type ElementUpdate = CloneRouting &
  Partial<TableEdit> & {
    id: string;
    changes: ElementChanges;
    updateType?: ElementUpdateType;
    meta?: VersionStamp;
    /** The place of a line, which moves in the same step in which its ends change. */
    location?: ElementLocation;
    /** The values to go back to, where the store no longer holds them. */
    undoChanges?: ElementChanges;
    /** The texts before the edit, by which crossing edits are merged. Every local edit gets them on its way. */
    textBases?: TextBases;
    /** Long texts that are missing from the changes. Only the way to the service knows these. */
    textEdits?: TextEdits;
    /** The strokes that were drawn, changed or erased. The service keeps all others of the drawing as it has them. */
    touchedStrokeIds?: string[];
    /** The turn of the picture, in degrees, on which the strokes of `changes.drawing` lie. */
    imageRotation?: number;
    reactionLatest?: { emojiCode: string; userId: string };
    expected?: Expected;
  };

export type ElementUpdateAction = ElementActionOf<
  typeof ELEMENT_UPDATE,
  {
    updates: ElementUpdate[];
    updateType?: ElementUpdateType;
    recalculateChannels?: boolean;
    /** Further actions that belong to undoing and to redoing this step. */
    batchUndoActions?: Action[];
    batchRedoActions?: Action[];
  }
>;

/**
 * `changes.textContent` is a difference to the stored text, not a text.
 * `wholeText` is what it leads to. That waits in the send buffer, and travels only if the difference is refused.
 */
export type ElementDiffUpdateAction = ElementActionOf<
  typeof ELEMENT_DIFF_UPDATE,
  CloneRouting & { id: string; changes: { textContent: unknown }; wholeText?: unknown; wholeTextBases?: TextBases }
>;

export type ElementMove = {
  id: string;
  location: ElementLocation;
  from?: ElementLocation;
  /** The board of a list, as the sender's window saw it: the list may have gone to another one since. */
  boardId?: string;
  /** Whether the move was made by pushing neighbours aside, not by the user. */
  autoPush?: boolean;
  saveOriginalLocation?: boolean;
  /** The service skips this entry. */
  noSync?: boolean;
  /** All that is known to be in an element that no trash lists. If there is more, it does not go there. */
  knownWork?: string[];
  expected?: Expected;
};

export type ElementMoveMultiAction = ElementActionOf<
  typeof ELEMENT_MOVE_MULTI,
  {
    moves: ElementMove[];
    moveOperation?: ElementMoveOperation;
    /** The moved elements' rectangles in canvas pixels when the move began. Never sent. */
    initialMeasurements?: Record<string, { left: number; top: number; width: number; height: number }>;
  }
>;

export type ElementMoveAndUpdateAction = ElementActionOf<
  typeof ELEMENT_MOVE_AND_UPDATE,
  {
    id: string;
    location: ElementLocation;
    from?: ElementLocation;
    changes: ElementChanges;
    touchedStrokeIds?: string[];
    expected?: Expected;
  }
>;

/** The action carries type and place because the element is gone from the store by the time it is sent. */
export type ElementDeleteAction = ElementActionOf<
  typeof ELEMENT_DELETE,
  {
    id: string;
    elementType: ElementType;
    location: ElementLocation;
    /** All that the sender knows to be lost with the element. If there is more, it goes into the trash. */
    knownWork?: string[];
    /**
     * Set by undoing a creation or redoing a deletion. What is known is then people's own work only, and an element with
     * more in it stays where it is.
     */
    isUndoOrRedo?: boolean;
  }
>;

export type ElementSetTypeAction = ElementActionOf<
  typeof ELEMENT_SET_TYPE,
  {
    id: string;
    elementType: ElementType;
    changes?: ElementChanges;
    undoChanges?: ElementChanges;
    /** Where the element is; it does not move. A new board's parent is read from here. */
    location?: ElementLocation;
    markAsFetched?: boolean;
    textBases?: TextBases;
    /** All that is known to be in the element. If there is more, and the new type has no text, the type stays. */
    knownWork?: string[];
    expected?: Expected;
  }
>;

export type ElementConvertToCloneAction = ElementActionOf<
  typeof ELEMENT_CONVERT_TO_CLONE,
  {
    id: string;
    originalElementId: string;
    /** All that is known to be in the element. If there is more, it stays as it is. */
    knownWork?: string[];
  }
>;

export type ElementConvertToCloneRevertAction = ElementActionOf<
  typeof ELEMENT_CONVERT_TO_CLONE_REVERT,
  {
    clonedElementId: string;
    clonedElementOriginalType: ElementType;
    clonedElementOriginalContent?: ElementContent;
    originalElementId: string;
    originalElementHasClones?: boolean;
  }
>;

export type ElementsResetScoresAction = ElementActionOf<typeof ELEMENTS_RESET_SCORES, { scores: ElementScore[] }>;

/** Has the service fill copies, which the store already holds, with what lies in their originals. */
export type ElementDuplicateContentsAction = ElementActionOf<
  typeof ELEMENT_DUPLICATE_CONTENTS,
  { elements: ElementDuplication[] }
>;

/** `id` is a board whose contents changed in bulk. */
export type ElementForceLoadAction = ElementActionOf<typeof ELEMENT_FORCE_LOAD, { id: string }>;

/** Only the service sends this action; `acl` replaces the board's whole list. */
export type ElementUpdateAclAction = ElementActionOf<typeof ELEMENT_UPDATE_ACL, { id: string; acl: ElementAcl }>;

/** Every element action that travels between a client and the service. */
export type ElementAction =
  | ElementCreateAction
  | ElementUpdateAction
  | ElementDiffUpdateAction
  | ElementMoveMultiAction
  | ElementMoveAndUpdateAction
  | ElementDeleteAction
  | ElementSetTypeAction
  | ElementConvertToCloneAction
  | ElementConvertToCloneRevertAction
  | ElementsResetScoresAction
  | ElementDuplicateContentsAction
  | ElementForceLoadAction
  | ElementUpdateAclAction;
