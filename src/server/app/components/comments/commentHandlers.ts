import { difference, pick } from 'es-toolkit';
import { COMMENT_ID_PREFIX, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import { type CommentRecord, isCommentId } from '#common/comments/commentModelUtil.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { getCommentWork } from '#common/elements/utils/handWork.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { applyReaction } from '#common/reactions/applyReaction.ts';
import type { Fields } from '../../http/input.ts';
import { badRequest, forbidden } from '../../http/refusals.ts';
import {
  anyFields,
  contentText,
  lenient,
  listOf,
  oneOf,
  optional,
  type Parser,
  record,
  shortText,
  text,
  time,
} from '../../parsers.ts';
import { relayToAudience } from '../elementChanges/audience.ts';
import { findElement, requireBits } from '../elementChanges/elementChecks.ts';
import { requireElementId } from '../elementChanges/elementParsers.ts';
import { getContainingBoardId, noteEdit } from '../elementChanges/elementWrites.ts';
import { requireShare } from '../elementChanges/feedbackShare.ts';
import { requireHandMadeComment } from '../elementChanges/longContents.ts';
import { recall } from '../elementChanges/recall.ts';
import { requireReadableText } from '../elementChanges/richTextParser.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import type { ActionContext, ActionHandler } from '../socket/actionHandler.ts';
import type { StoredComment } from './commentStore.ts';

const commentId: Parser<string> = (value) => {
  const id = text(value);
  if (!isCommentId(id)) throw badRequest('That is no comment id.');
  requireElementId(id.slice(COMMENT_ID_PREFIX.length));
  return id;
};

function commentText(value: unknown) {
  requireReadableText(value);
  return anyFields(value);
}

const parseAdd = record({ _id: commentId, threadId: text, text: commentText, createdAt: lenient(time) });

const parseReaction = record({
  reactionLatest: record({ emojiCode: shortText }),
  updateType: oneOf([ElementUpdateType.REACTION, ElementUpdateType.TOGGLE_REACTION]),
});

const parseUpdate = record({
  _id: commentId,
  text: optional(commentText),
  contentUpdate: optional(parseReaction),
  knownWork: optional(listOf(contentText)),
});
const parseDelete = record({ _id: commentId, knownWork: optional(listOf(contentText)) });

/** Answers nothing for a thread that has been deleted meanwhile. */
function findOpenThread(context: ActionContext, threadId: string) {
  const thread = findElement(context.elements, threadId);
  requireBits(context, threadId, ACCESS_BITS.FEEDBACK);
  if (!isCommentThread(thread)) throw badRequest('That element is no comment thread.');
  return isDeleted(thread) ? undefined : thread;
}

/** Answers nothing for a comment that is not there (any more). */
function findComment(context: ActionContext, id: string) {
  const stored = context.comments.get(id);
  const thread = stored && findOpenThread(context, stored.comment.threadId);
  return thread && !stored.isDeleted ? { thread, comment: stored.comment } : undefined;
}

function requireAuthor({ session }: ActionContext, { userId }: CommentRecord) {
  if (userId !== session.userId) throw forbidden();
}

/** Whether an undo or redo would take away more than its sender knows of. */
function takesMore(context: ActionContext, { threadId }: CommentRecord, taken: string[], knownWork?: string[]) {
  const isOvertaken = !!knownWork && difference(taken, knownWork).length > 0;
  if (isOvertaken) context.noteLeftOut(threadId, true);
  return isOvertaken;
}

const getLength = (stored?: StoredComment) => (!stored || stored.isDeleted ? 0 : JSON.stringify(stored.comment).length);

function saveAndRelay(context: ActionContext, thread: StoredElement, stored: StoredComment, fields?: Fields) {
  const { comments, elements, history, session } = context;
  const { _id, threadId } = stored.comment;
  const now = Date.now();
  const before = comments.get(_id);

  if (stored.isDeleted) context.report({ kind: 'COMMENT_DELETE', threadId });
  else {
    requireHandMadeComment(stored.comment, before?.comment);
    context.report({ kind: 'COMMENT', before: before?.comment, comment: stored.comment });
  }
  comments.save({ ...stored, comment: { ...stored.comment, updatedAt: now } });
  const isMore = () => getLength(stored) > getLength(before);
  if (!stored.isDeleted) context.limitTime(() => requireShare(context, 'comments', threadId, isMore));
  noteEdit(context, { id: threadId, fields: [_id], isWork: !stored.isDeleted });
  // The thread is saved unchanged: that makes it, and with it its comments, part of the board's next refresh.
  elements.save(thread);
  history.recordEdit(session.userId, getContainingBoardId(elements, threadId), now);
  return relayToAudience(elements, threadId, () => ({ _id, threadId, userId: session.userId, ...fields }));
}

export const handleCommentAdd: ActionHandler = (action, context) => {
  const { createdAt = Date.now(), ...written } = parseAdd(action);
  const thread = findOpenThread(context, written.threadId) ?? recall(context, written.threadId);
  const former = context.comments.get(written._id);
  if (former) requireAuthor(context, former.comment);
  if (!thread || (former && !former.isDeleted)) return undefined;
  if (former && former.comment.threadId !== thread._id) throw badRequest('The comment belongs to another thread.');
  if (!former) context.ids.requireOwnId(written._id.slice(COMMENT_ID_PREFIX.length), context.session.userId);

  // A clock that runs ahead would keep the comment below all later answers, in the window that has sent it, too.
  const comment = {
    createdAt: Math.min(createdAt, Date.now()),
    ...former?.comment,
    ...written,
    userId: context.session.userId,
  };
  const told = { type: COMMENTS_UPDATE, ...pick(comment, ['_id', 'threadId', 'createdAt']), timestamp: Date.now() };
  if (comment.createdAt !== createdAt) context.announce(({ isSender }) => (isSender ? told : undefined));
  return saveAndRelay(context, thread, { comment, isDeleted: false }, comment);
};

function react(comment: CommentRecord, userId: string, reaction: ReturnType<typeof parseReaction>) {
  const { updateType, reactionLatest } = reaction;
  const reactions = applyReaction(comment.content?.reactions, updateType, userId, reactionLatest.emojiCode);
  const changes = { reactions } as CommentRecord['content'];
  return { changes, updateType, reactionLatest: { ...reactionLatest, userId } };
}

export const handleCommentUpdate: ActionHandler = (action, context) => {
  const update = parseUpdate(action);
  const found = findComment(context, update._id);
  if (!found) return undefined;
  if (update.text) {
    requireAuthor(context, found.comment);
    if (takesMore(context, found.comment, [getEditorJsonText(found.comment.text)], update.knownWork)) return undefined;
  }

  const contentUpdate = update.contentUpdate && react(found.comment, context.session.userId, update.contentUpdate);
  const comment = {
    ...found.comment,
    ...(update.text && { text: update.text }),
    ...(contentUpdate && { content: { ...found.comment.content, ...contentUpdate.changes } }),
  };
  return saveAndRelay(context, found.thread, { comment, isDeleted: false }, { text: update.text, contentUpdate });
};

export const handleCommentDelete: ActionHandler = (action, context) => {
  const { _id, knownWork } = parseDelete(action);
  const found = findComment(context, _id);
  if (!found) return undefined;
  requireAuthor(context, found.comment);
  if (takesMore(context, found.comment, getCommentWork(found.comment), knownWork)) return undefined;
  return saveAndRelay(context, found.thread, { comment: found.comment, isDeleted: true });
};
