import { noop } from 'es-toolkit';
import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { loadBoardPermissions } from '#client/utils/permissions/permissionsActions.ts';
import { getElementPermissionTokens } from '#client/utils/permissions/permissionTokenActions.ts';
import { http } from '#client/utils/services/http/http.ts';
import { mediaService } from '#client/utils/services/mediaService.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '#client/utils/undoRedo/undoRedoConstants.ts';
import {
  getPublicEditRoute,
  getPublishPasswordRoute,
  getPublishResetRoute,
  getPublishRoute,
  type PublishResponse,
} from '#common/api/sharingApi.ts';
import type { PublicationFlags } from '#common/permissions/boardSharing.ts';

type Board = { boardId: string };
type Link = Board & { permissionId: string };
type LinkRequest = { url: string; method: 'post' | 'put' | 'delete'; data?: object };

/**
 * The board's flags change only once the service has agreed, so a link never reads as closed while it is open.
 * The service announces them too, but the socket may be slower than the answer, or away.
 */
const changeLink =
  (boardId: string, { data, ...request }: LinkRequest, changes: Partial<PublicationFlags>): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const tokens = await dispatch(getElementPermissionTokens({ elementId: boardId }));
    const { permission } = (await http<Partial<PublishResponse>>({ ...request, data: { ...data, tokens } })).data;
    if (permission) dispatch(loadBoardPermissions({ permissions: [permission] }));
    const transactionId = IGNORE_UNDO_REDO_TRANSACTION_ID;
    const publishedPasswordProtected = permission?.passwordProtected;
    const allChanges = permission ? { ...changes, publishedPasswordProtected } : changes;
    dispatch(updateElement({ id: boardId, changes: allChanges, sync: false, silent: true, transactionId }));
    if (changes.publicEditEnabled) sendFeatureEvent('Enabled public edit link', 'EDITABLE_LINK');
    // This request has the link's preview prepared. The link works without one.
    if (changes.published)
      mediaService.preview.fetchBoardPreview({ boardId, permissionId: permission?.id }).catch(noop);
  };

/**
 * Publishes a board, or changes whether the viewers of a published one may comment. Left out, that is as it was on the
 * last link, or allowed.
 */
export const publishBoard = ({ boardId, commentsEnabled }: Board & { commentsEnabled?: boolean }) =>
  changeLink(
    boardId,
    { url: getPublishRoute(boardId), method: 'post', data: { commentsEnabled } },
    { published: true, ...(commentsEnabled !== undefined && { publishedFeedbackEnabled: commentsEnabled }) },
  );

export const unpublishBoard = ({ boardId }: Board) =>
  changeLink(
    boardId,
    { url: getPublishRoute(boardId), method: 'delete' },
    { published: false, publicEditEnabled: false, publishedPasswordProtected: false },
  );

/** The new link has the settings of the old one. */
export const resetPublishedLink = ({ boardId, ...data }: Link) =>
  changeLink(boardId, { url: getPublishResetRoute(boardId), method: 'post', data }, { published: true });

export const enablePublicEditing = ({ boardId }: Board) =>
  changeLink(boardId, { url: getPublicEditRoute(boardId), method: 'post' }, { publicEditEnabled: true });

export const disablePublicEditing = ({ boardId }: Board) =>
  changeLink(boardId, { url: getPublicEditRoute(boardId), method: 'delete' }, { publicEditEnabled: false });

export const updatePublishedBoardPassword = ({ boardId, ...data }: Link & { password: string }) =>
  changeLink(
    boardId,
    { url: getPublishPasswordRoute(boardId), method: 'put', data },
    { publishedPasswordProtected: true },
  );

export const removePublishedBoardPassword = ({ boardId, ...data }: Link) =>
  changeLink(
    boardId,
    { url: getPublishPasswordRoute(boardId), method: 'delete', data },
    { publishedPasswordProtected: false },
  );
