import { delay, limitAsync } from 'es-toolkit';
import { INSUFFICIENT_STORAGE } from '#common/utils/socket/socketConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getResponseStatusCode, isNetworkError } from '../../utils/errorUtil.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { selectHasSocketLostConnection } from '../../utils/socket/socketConnectionSelector.ts';
import { type UploadTarget, uploadFileToS3 } from './attachmentsService.ts';
import type { UploadControl } from './putFile.ts';

const RETRY_DELAY = 2 * SECOND;
const MAX_RETRY_DELAY = 30 * SECOND;

/**
 * So often a file is sent that the service refuses, or cannot take for a reason of its own. A refusal may also mean that
 * the element was still on its way there.
 */
const MAX_FAILURES: Record<number, number> = { 403: 2, 500: 3 };

/** A few files go at a time: the first are soon complete, and each can use all the time that its ticket gives it. */
const uploadInTurn = limitAsync(uploadFileToS3, 4);

const isOffline = (state: RootState) => navigator.onLine === false || selectHasSocketLostConnection(state);

/**
 * Whether the file is to be sent again. Nothing speaks against one that met a broken line, a full disk, a crowd or the
 * end of a session.
 */
function isWorthRepeating(error: unknown, failures: number) {
  const status = getResponseStatusCode(error) ?? 0;
  if (isNetworkError(error) || status > 500 || [401, 429].includes(status)) return true;
  return failures < (MAX_FAILURES[status] ?? 0);
}

/** For a wait that has no end of its own without a connection. */
const rejectOnceStopped = (signal: AbortSignal) =>
  new Promise<never>((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason)));

/** Sends a file, again and again until the service has answered it. */
export const sendFile =
  (file: File, target: UploadTarget, control: UploadControl): AppThunk<Promise<string>> =>
  async (dispatch, getState) => {
    for (let failures = 1; ; failures++) {
      // The element comes first. It may have been made without a connection, or be waiting for room.
      await Promise.race([dispatch(waitForEditsSaved()), rejectOnceStopped(control.signal)]);
      try {
        return await uploadInTurn(file, target, control);
      } catch (error) {
        if (control.signal.aborted || !isWorthRepeating(error, failures)) throw error;
        control.onProgress(0, getResponseStatusCode(error) === INSUFFICIENT_STORAGE);
      }

      await delay(Math.min(RETRY_DELAY * 2 ** (failures - 1), MAX_RETRY_DELAY), control);
      while (isOffline(getState())) {
        await delay(RETRY_DELAY, control);
        failures = 0;
      }
    }
  };
