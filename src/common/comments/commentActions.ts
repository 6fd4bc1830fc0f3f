import type { Action, ActionFlags } from '../actions/actionTypes.ts';
import type { ElementUpdateType } from '../elements/elementConstants.ts';
import { getCurrentTime } from '../utils/timeUtil.ts';
import {
  COMMENTS_ADD,
  COMMENTS_DELETE,
  COMMENTS_LOAD,
  COMMENTS_TYPING_PING,
  COMMENTS_TYPING_STOP,
  COMMENTS_UPDATE,
} from './commentConstants.ts';
import type { CommentContent, CommentMap, CommentRecord } from './commentModelUtil.ts';

type CommentContentUpdate = {
  changes: CommentContent;
  /** The service applies this one reaction to its own list, and does not read `changes`. */
  reactionLatest?: { emojiCode: string; userId?: string };
  updateType?: ElementUpdateType;
};

type Change = Pick<CommentRecord, '_id' | 'threadId'> &
  Pick<ActionFlags, 'transactionId'> & {
    /** What an undo or redo believes to take away. */
    knownWork?: string[];
  };
export type CommentUpdate = Change & {
  text?: unknown;
  contentUpdate?: CommentContentUpdate;
  /** The service sets right what a clock that runs ahead has given. */
  createdAt?: number;
};

export const commentsLoad = (fields: { comments: CommentMap; removedIds?: string[] }) =>
  ({ type: COMMENTS_LOAD, ...fields }) as const;

/** `content` comes along only when a deleted comment is brought back. */
export const commentsAdd = (comment: CommentRecord & Change) =>
  ({ type: COMMENTS_ADD, ...comment, sync: true }) as const;

export const commentsUpdate = (update: CommentUpdate) => ({ type: COMMENTS_UPDATE, ...update, sync: true }) as const;

export const commentsDelete = (change: Change) => ({ type: COMMENTS_DELETE, ...change, sync: true }) as const;

export type CommentsLoadAction = ReturnType<typeof commentsLoad>;
export type CommentChangeAction = ReturnType<typeof commentsAdd | typeof commentsUpdate | typeof commentsDelete>;

export const isCommentChange = (action: Action): action is CommentChangeAction =>
  action.type === COMMENTS_ADD || action.type === COMMENTS_UPDATE || action.type === COMMENTS_DELETE;

export const commentsTypingPing = ({ threadId }: { threadId: string }) =>
  ({ type: COMMENTS_TYPING_PING, threadId, timestamp: getCurrentTime(), sync: true }) as const;

export const commentsTypingStop = ({ threadId }: { threadId: string }) =>
  ({ type: COMMENTS_TYPING_STOP, threadId, sync: true }) as const;

export type CommentTypingAction = ReturnType<typeof commentsTypingPing | typeof commentsTypingStop>;
