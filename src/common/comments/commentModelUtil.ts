import type { Reaction } from '../reactions/reactionModel.ts';
import { COMMENT_ID_PREFIX } from './commentConstants.ts';

export type CommentContent = { reactions?: Reaction[] };

export type CommentRecord = {
  _id: string;
  /** The id of the thread's element. */
  threadId: string;
  userId: string;
  /** Rich text in either format. */
  text: unknown;
  createdAt: number;
  /** The time of the last edit, written by the service only. */
  updatedAt?: number;
  content?: CommentContent;
  /** Stands on what has come with a copy of the thread; written by the service. */
  copyMark?: string;
};

export type CommentMap = Record<string, CommentRecord>;

export const getNewCommentId = (elementId: string) => COMMENT_ID_PREFIX + elementId;

export const isCommentId = (id: string | null | undefined) => !!id?.startsWith(COMMENT_ID_PREFIX);
