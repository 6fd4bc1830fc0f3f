export const ActionSource = {
  REMOTE: 'REMOTE',
  WORKER: 'WORKER',
} as const;
export type ActionSource = (typeof ActionSource)[keyof typeof ActionSource];

export const MonitoringField = {
  REQUEST_MODE: 'requestMode',
  ACTION_TYPE: 'actionType',
} as const;

export const MonitoringActionType = {
  LOG: 'LOG',
} as const;

/** Any action record, whatever else it carries. */
export type Action = { type: string };

/** The optional fields that steer an action on its way through the stores and to the service. */
export type ActionFlags = {
  /** The action is sent to the service. */
  sync?: boolean;
  /** The action came from the service. A client never sets it. */
  remote?: boolean;
  /** The action leaves no activity entry and no undo step. */
  silent?: boolean;
  /** Actions with the same id are undone together; -1 records nothing. */
  transactionId?: number;
  /** `boardId` names the board on which the user did it. */
  undoRedoAction?: { undo: Action; redo?: Action; boardId?: string | null };
  /** Steps of this window that were under way when the action came: the service has stored them after it. */
  crossedSteps?: readonly number[];
  isUndo?: boolean;
  isRedo?: boolean;
  /** The action is a member of a batch. */
  batched?: boolean;
  /** The action reached the window from the shell, and so is not handed back to it. */
  mainProcess?: boolean;
  /** How many edits of this page the shell had received when it sent the action. */
  editsSeenByShell?: number;
  /** The action reached the shell from the window, and so is not handed back to it. */
  clientProcess?: boolean;
  user?: { _id: string };
  userId?: string;
  deviceId?: string;
  sessionId?: string;
  tokens?: string[];
  channels?: string[];
  meta?: { versionId?: string; modifiedVersionId?: string };
  source?: ActionSource;
  monitoring?: Record<string, unknown>;
};

export type AppAction = Action & ActionFlags;
