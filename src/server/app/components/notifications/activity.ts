import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';

/** Something that a person has done and that others may want to hear of. */
export type Deed =
  | { kind: 'EDIT'; before?: StoredElement; element: StoredElement }
  | { kind: 'COMMENT'; before?: CommentRecord; comment: CommentRecord }
  | { kind: 'COMMENT_DELETE'; threadId: string }
  | { kind: 'VIEW'; boardId: string; previousView: number }
  | { kind: 'SHARE' | 'UNSHARE'; boardId: string; personId: string };

export type Activity = Deed & { actorId: string; isSilent?: boolean };

export type ActivityEvents = { activity: [Activity] };
