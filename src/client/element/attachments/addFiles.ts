import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { logger } from '../../logger/logger.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import type { FileCreation } from './createFileElements.ts';
import { keepAddedFiles } from './keepUpload.ts';
import { loadForFiles } from './loadForFiles.ts';

/** This is `createElementsFromFiles` for callers in the first bundle. */
export const addFiles =
  (creation: FileCreation): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const { files, creationSource } = creation;
    const location = typeof creation.location === 'function' ? undefined : creation.location;
    const added = dispatch(keepAddedFiles(files, { location, creationSource }));
    try {
      const load = () => import('./createFileElements.ts');
      const { createElementsFromFiles } = await dispatch(loadForFiles(files, added, load));
      await dispatch(createElementsFromFiles(creation, added));
    } catch (error) {
      logger.error('Failed to add files', error);
      const attachmentErrors = files.map(({ name }) => `"${name}" failed to upload`);
      dispatch(openErrorNotice({ errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR, data: { attachmentErrors } }));
      added.end();
    }
  };
