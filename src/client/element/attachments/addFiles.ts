import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { logger } from '../../logger/logger.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import type { FileCreation } from './createFileElements.ts';

/** `createElementsFromFiles` for callers in the first bundle. */
export const addFiles =
  (creation: FileCreation): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await dispatch((await loadOnceServed(() => import('./createFileElements.ts'))).createElementsFromFiles(creation));
    } catch (error) {
      logger.error('Failed to add files', error);
      const attachmentErrors = creation.files.map(({ name }) => `"${name}" failed to upload`);
      dispatch(openErrorNotice({ errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR, data: { attachmentErrors } }));
    }
  };
