import { createBatchAction } from '#common/actions/batchActions.ts';
import { randomString } from '#common/uid/randomString.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { loadForStep } from '../../utils/undoRedo/comingSteps.ts';
import { attachmentKept, attachmentUploadStart, cleanElementAttachment } from './attachmentActions.ts';
import { type AddedFiles, keepAddedFiles } from './keepUpload.ts';

/** Files count as uploads while the code for them is still loading, which may take until the connection is back. */
export const loadForFiles =
  <Loaded>(
    files: readonly File[],
    { files: kept }: AddedFiles,
    load: () => Promise<Loaded>,
  ): AppThunk<Promise<Loaded>> =>
  async (dispatch) => {
    const keys = files.map(() => randomString(8));
    const actions = keys.map((key, index) => attachmentUploadStart(key, files[index].size));
    dispatch(createBatchAction({ actions }));
    for (const [index, key] of keys.entries())
      void kept[index]?.isKept.then((isKept) => dispatch(attachmentKept(key, isKept)));
    try {
      return await loadForStep(load);
    } finally {
      dispatch(cleanElementAttachment(...keys));
    }
  };

/** Uploads a file into an element that is there. If the page ends before the code for it has come, it lies unsorted. */
export const uploadOnceLoaded =
  (file: File, upload: (actions: typeof import('./uploadActions.ts')) => Promise<unknown>): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const added = dispatch(keepAddedFiles([file]));
    const uploading = upload(await dispatch(loadForFiles([file], added, () => import('./uploadActions.ts'))));
    // From now on the upload has a record of its own.
    added.end();
    await uploading;
  };
