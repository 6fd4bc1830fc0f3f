// An undo takes back a creation only where nobody has put anything into it since. What comes by itself counts as nothing.
import { difference, omit } from 'es-toolkit';
import type { CommentRecord } from '../../comments/commentModelUtil.ts';
import { getEditorJsonText } from '../../documentEditor/richContentQueries.ts';
import { hashString } from '../../utils/hashString.ts';
import type { ElementId, MaybeElement } from '../elementModel.ts';
import { getContent, getElementType, getMeta } from './elementPropertyUtils.ts';
import { isImage } from './elementTypeUtils.ts';
import { getWork, toReactionName } from './expectedElement.ts';

/**
 * What people have put into the element by hand, hidden texts included. The preview of a link comes by itself, as do the
 * facts about a picture's file, and the upload for which the element was made.
 */
export function getHandWork(element: MaybeElement): string[] {
  const { link: _preview, ...content } = getContent(element) ?? {};
  const fileKeys = isImage(element) ? (['file'] as const) : [];
  const entered = omit(content, content.uploadId ? ['image', 'file'] : fileKeys);
  return getWork({
    elementType: getElementType(element),
    content: { ...entered, showCaption: true, lineLabelEnabled: true },
  });
}

/**
 * Whether a change of type, or a removal, which leaves nothing, would take away more than its sender knows of. Windows of
 * builds until 28 December 2026 do not say what they know. None of them is open any more after January 2027.
 */
export const losesMore = (element: MaybeElement, retyped: MaybeElement, knownWork: readonly string[] | undefined) =>
  !!knownWork && difference(getHandWork(element), [...getHandWork(retyped), ...knownWork]).length > 0;

export const getCommentWork = ({ text, content }: Pick<CommentRecord, 'text' | 'content'>) => [
  getEditorJsonText(text),
  ...(content?.reactions ?? []).map(toReactionName),
];

/**
 * Stands on everything that the service has put into a copy. While it still fits, nobody has changed that since: nothing is
 * lost when the copy, `rootId`, is undone.
 */
export const getCopyMark = (rootId: ElementId, work: readonly string[]) =>
  `${rootId} ${hashString(JSON.stringify(work))}`;

/** What the element has come from as a copy. */
export const getCopiedId = (element: MaybeElement) => getMeta(element)?.copyMark?.split(' ')[0];

export const isAsCopied = (rootId: ElementId, element: MaybeElement) =>
  getMeta(element)?.copyMark === getCopyMark(rootId, getHandWork(element));

export const isCommentAsCopied = (rootId: ElementId, comment: CommentRecord) =>
  comment.copyMark === getCopyMark(rootId, getCommentWork(comment));
