import { delay, limitAsync } from 'es-toolkit';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isNetworkError } from '../../utils/errorUtil.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { selectHasSocketLostConnection } from '../../utils/socket/socketConnectionSelector.ts';
import { type UploadTarget, uploadFileToS3 } from './attachmentsService.ts';
import type { UploadControl } from './putFile.ts';

const RETRY_DELAY = 2 * SECOND;
const MAX_RETRIES = 2;

/** A few files go at a time: the first are soon complete, and each can use all the time that its ticket gives it. */
const uploadInTurn = limitAsync(uploadFileToS3, 4);

const isOffline = (state: RootState) => navigator.onLine === false || selectHasSocketLostConnection(state);

/** Sends a file. It begins anew when the connection breaks, and waits for the next one however long that takes. */
export const sendFile =
  (file: File, target: UploadTarget, control: UploadControl): AppThunk<Promise<string>> =>
  async (dispatch, getState) => {
    for (let retries = 0; ; retries++) {
      try {
        return await uploadInTurn(file, target, control);
      } catch (error) {
        if (!isNetworkError(error) || control.signal.aborted || retries === MAX_RETRIES) throw error;
      }

      await delay(RETRY_DELAY, control);
      if (!isOffline(getState())) continue;
      while (isOffline(getState())) await delay(RETRY_DELAY, control);
      // The element may have been made while there was no connection.
      await dispatch(waitForEditsSaved(MINUTE));
      retries = -1;
    }
  };
