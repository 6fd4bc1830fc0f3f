import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { randomString } from '#common/uid/randomString.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { logger } from '../../logger/logger.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { loadForStep } from '../../utils/undoRedo/comingSteps.ts';
import { attachmentUploadStart, cleanElementAttachment } from './attachmentActions.ts';
import type { FileCreation } from './createFileElements.ts';

/** Files count as uploads while the code for them is still loading, which may take until the connection is back. */
const loadCreation =
  (files: File[]): AppThunk<Promise<typeof import('./createFileElements.ts')>> =>
  async (dispatch) => {
    const waiting = files.map((file) => ({ key: randomString(8), file }));
    for (const { key, file } of waiting) dispatch(attachmentUploadStart(key, file.size));
    try {
      return await loadForStep(() => import('./createFileElements.ts'));
    } finally {
      dispatch(cleanElementAttachment(...waiting.map(({ key }) => key)));
    }
  };

/** This is `createElementsFromFiles` for callers in the first bundle. */
export const addFiles =
  (creation: FileCreation): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      const { createElementsFromFiles } = await dispatch(loadCreation(creation.files));
      await dispatch(createElementsFromFiles(creation));
    } catch (error) {
      logger.error('Failed to add files', error);
      const attachmentErrors = creation.files.map(({ name }) => `"${name}" failed to upload`);
      dispatch(openErrorNotice({ errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR, data: { attachmentErrors } }));
    }
  };
