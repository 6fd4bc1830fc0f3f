import type { ContentKey, ElementLike, MaybeElement } from '../elements/elementModel.ts';
import { getAcl, getContentField } from '../elements/utils/elementPropertyUtils.ts';
import { isPublicAclId } from './permissionUtil.ts';

/** What a board's content says about its link. Only the service stores these. */
export type PublicationFlags = {
  published: boolean;
  publicEditEnabled: boolean;
  publishedFeedbackEnabled: boolean;
  publishedPasswordProtected: boolean;
};

const isSet = (key: ContentKey) => (board: MaybeElement) => Boolean(getContentField(board, key));

export const getIsPublished = isSet('published');
/** Whether the board had a link that has since been closed. */
export const getWasPublished = (board: MaybeElement) => getContentField(board, 'published') === false;
export const getIsPublicEditEnabled = isSet('publicEditEnabled');
export const getIsPublishedPasswordProtected = isSet('publishedPasswordProtected');
export const getIsPublishedMediaDownloadDisabled = isSet('publishedMediaDownloadDisabled');
export const getIsEmbedGenerated = isSet('embedGenerated');
export const getIsPublishedFeedbackEnabled = (board: MaybeElement) =>
  getContentField(board, 'publishedFeedbackEnabled') !== false;

type AccessEntry = { aclId: string; value: number; board: ElementLike };

/** For each person and link, the entry that decides. Takes the governing boards, nearest first. */
export function getDecidingEntries(boards: readonly ElementLike[]): AccessEntry[] {
  const entries = boards
    .toReversed()
    .flatMap((board) => Object.entries(getAcl(board) ?? {}).map(([aclId, value]) => ({ aclId, value, board })));
  return [...new Map(entries.map((entry) => [entry.aclId, entry])).values()];
}

/** The entries of people: the blocked are included, but not those who have left, whose entry is 0. */
export const getPersonEntries = (boards: readonly ElementLike[]) =>
  getDecidingEntries(boards).filter(({ aclId, value }) => value !== 0 && !isPublicAclId(aclId));
