import { delay, noop } from 'es-toolkit';
import { type BoardExport, boardExportReset } from '#common/export/exportActions.ts';
import {
  type ExportFormat,
  type ExportMimeType,
  type ExportQuality,
  LIMIT_EXCEEDED_ERROR,
} from '#common/export/exportConstants.ts';
import { ERROR_CODES } from '#common/utils/http/httpConstants.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { closePopupsMatching } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { getSessionId } from '../../device/deviceSessionService.ts';
import { downloadFile } from '../../element/attachments/downloadFile.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserLocale } from '../../user/userLocaleSelector.ts';
import { describeFailure, getErrorName, getResponseStatusCode } from '../../utils/errorUtil.ts';
import { getClosestPermissionId, getPermissionToken } from '../../utils/permissions/permissionsSelector.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { toTransferUrl } from '../../utils/storageUrls.ts';
import { getBoardExports } from './exportSelector.ts';

export type ElementExport = {
  elementId: string;
  format: ExportFormat;
  fileType: ExportMimeType;
  quality?: ExportQuality;
  includeChildBoards?: boolean;
};

/** How long the last edits are waited for. After that the board is exported as the service has it. */
const SAVE_TIME_LIMIT = 3 * SECOND;

const TURN_INTERVAL = 2 * SECOND;
const REFUSAL_TIME = SECOND / 2;
const MAX_WAIT = 2 * MINUTE;

function getLink(state: RootState, elementId: string) {
  const permissionId = getClosestPermissionId(state, { elementId });
  return { permissionId, permissionToken: getPermissionToken(state, { permissionId }) };
}

const isOutOfTurn = (error: unknown) => getResponseStatusCode(error) === 429;

export type ShowWaiting = (isWaiting: boolean) => void;

/** The service makes one export at a time for each user. Those of other windows and devices count too. */
async function takeTurn<Answer>(ask: () => Promise<Answer>, showWaiting?: ShowWaiting): Promise<Answer> {
  for (const deadline = Date.now() + MAX_WAIT; ; await delay(TURN_INTERVAL)) {
    // A refusal comes at once. What takes longer is being made.
    const making = setTimeout(() => showWaiting?.(false), REFUSAL_TIME);
    try {
      return await ask();
    } catch (error) {
      if (!isOutOfTurn(error) || Date.now() > deadline) throw error;
      showWaiting?.(true);
    } finally {
      clearTimeout(making);
    }
  }
}

export function getExportErrorText(error: unknown) {
  if (isOutOfTurn(error)) return 'Another export is still being made. Try again in a minute.';
  if (getErrorName(error) === LIMIT_EXCEEDED_ERROR)
    return 'Too many cards to export. Export the boards inside one by one.';
  // The connection is not to blame: a large export may take longer than it is waited for.
  if (prop('code', error) === ERROR_CODES.CONNECTION_ABORTED)
    return 'Failed to create export in time. Try again, or export less at once.';
  return describeFailure(error, 'Failed to create export. Try again.');
}

/** Answers the address of the finished file. */
export const exportElement =
  (request: ElementExport, showWaiting?: ShowWaiting): AppThunk<Promise<string>> =>
  async (dispatch, getState) => {
    const { elementId, format, fileType } = request;
    dispatch(finishCurrentEditing());
    dispatch(deselectAllElements());
    withAnalytics(({ events }) => events.exported(format, fileType));
    await dispatch(waitForEditsSaved(SAVE_TIME_LIMIT));
    try {
      const order = {
        ...request,
        ...getLink(getState(), elementId),
        locale: getCurrentUserLocale(getState()),
        timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
      };
      const { data } = await takeTurn(() => mediaService.export.exportElement(order), showWaiting);
      if (!data.fileUrl) throw new Error('No URL returned');
      return data.fileUrl;
    } catch (error) {
      manuallyReportError({ errorMessage: 'Failed to export element', error, custom: { elementId, format, fileType } });
      throw error;
    }
  };

export const downloadExport = (url: string, fileName = decodeURIComponent(url.slice(url.lastIndexOf('/') + 1))) =>
  downloadFile(toTransferUrl(url), fileName, noop);

/**
 * Resolves when the service has taken the order, since the archive is announced later. Answers whether it may take long, and
 * is therefore mailed as well.
 */
export const exportBoardMedia =
  (boardId: string, showWaiting?: ShowWaiting): AppThunk<Promise<boolean>> =>
  async (_dispatch, getState) => {
    try {
      const order = { boardId, sessionId: getSessionId(), ...getLink(getState(), boardId) };
      const { data } = await takeTurn(() => mediaService.export.exportBoardMedia(order), showWaiting);
      return data.isMailed;
    } catch (error) {
      manuallyReportError({ errorMessage: 'Failed to export board', error, custom: { elementId: boardId } });
      throw error;
    }
  };

/** Whether this window has asked for the archive. */
export const isOwnArchive = ({ sessionId }: BoardExport) => sessionId === getSessionId();

/** Downloads the finished archives that this window has asked for, and forgets all of them. */
export const takeFinishedArchives = (): AppThunk<Promise<unknown>> => (dispatch, getState) => {
  const archives = getBoardExports(getState());
  for (const boardId of archives.keys()) dispatch(boardExportReset({ boardId }));
  const own = [...archives.values()].filter(isOwnArchive);
  if (own.length > 0) dispatch(closePopupsMatching({ predicateFn: (id) => id === PopupId.EXPORT_BOARD }));
  return Promise.all(
    own.map(({ downloadUrl, fileName }) =>
      downloadUrl ? downloadExport(downloadUrl, fileName) : Promise.reject(new Error('The archive was not built.')),
    ),
  );
};
