import { chunk } from 'es-toolkit';
import { logger } from '#client/logger/logger.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { http } from '#client/utils/services/http/http.ts';
import { COMMENTS_ROUTE, type CommentsResponse } from '#common/api/commentsApi.ts';
import { MAX_IDS_PER_REQUEST } from '#common/api/elementsApi.ts';
import type { CommentMap } from '#common/comments/commentModelUtil.ts';
import { loadFetchedComments } from './commentLoadActions.ts';
import { getAllComments } from './commentsSelector.ts';

const requestComments = async (ids: string[]) =>
  (await http<CommentsResponse>({ url: COMMENTS_ROUTE, params: { ids: ids.join(',') } })).data.comments;

/** Loads those of the comments that the store lacks, and answers them. Never rejects. */
export const fetchComments =
  ({ commentIds }: { commentIds: readonly string[] }): AppThunk<Promise<CommentMap>> =>
  async (dispatch, getState) => {
    const heldBefore = getAllComments(getState());
    const missingIds = commentIds.filter((id) => !heldBefore[id]);
    try {
      const answers = await Promise.all(chunk(missingIds, MAX_IDS_PER_REQUEST).map(requestComments));
      const comments: CommentMap = Object.assign({}, ...answers);
      const load = loadFetchedComments({ comments }, heldBefore, getAllComments(getState()));
      if (load) dispatch(load);
      return comments;
    } catch (error) {
      logger.error('Failed to retrieve comments', missingIds, error);
      return {};
    }
  };
