import { noop } from 'es-toolkit';
import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { askForLastingStorage } from '../../offline/unsaved/lastingStorage.ts';
import { type KeptFile, keepFiles, removeEndedFiles } from '../../offline/unsaved/unsavedFiles.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { isTryingOut } from '../../utils/socket/socketErrorActions.ts';
import { type EditOf, type KeptDraft, keepDraft, UPLOADS, type UploadEdit } from '../drafts/keepDraft.ts';

/** Files for which elements are to be made. There are none where they are only to be shown in this page. */
export type AddedFiles = { files: KeptFile[]; end: () => void };

/** Keeps files on this device until `end`, when their elements have taken them on or they have been refused. */
export const keepAddedFiles =
  (files: readonly File[], place: Omit<EditOf<'files'>, 'kind' | 'fileKeys'> = {}): AppThunk<AddedFiles> =>
  (_dispatch, getState) => {
    const [state, boardId] = [getState(), getCurrentBoardId(getState())];
    if (!boardId || getCurrentUserIsGuest(state) || isTryingOut(state)) return { files: [], end: noop };

    const draft = keepDraft();
    const owner = { userId: getCurrentUserId(state), boardId };
    const kept = keepFiles(files, (fileKeys) => draft.put(owner, { kind: 'files', fileKeys, ...place }));
    return {
      files: kept,
      end() {
        draft.end();
        void removeEndedFiles();
      },
    };
  };

type UploadRecord = { userId: string; edit: UploadEdit; isKept: Promise<boolean>; draft: KeptDraft };

/** Goes on with the record of an upload that another page, or this one, has begun. */
export function takeOnUpload({ userId, edit, isKept, draft }: UploadRecord) {
  return {
    edit,
    isKept,
    /** The element is gone. If it does not come back while this page is open, nobody is told of the file. */
    noteTakenBack: (isTakenBack: boolean) => draft.put({ userId, boardId: UPLOADS }, { ...edit, isTakenBack }),
    /** The service has the file, or it has been refused, or nobody waits for it any more. */
    end() {
      draft.end();
      void removeEndedFiles();
    },
    /** Leaves it to the next page, or to the user's next sign-in. */
    release: draft.release,
  };
}

/** After so long, the line is slow or away, and the file waits on this device. */
const USUAL_UPLOAD = 10 * SECOND;

export type KeptUpload = ReturnType<typeof takeOnUpload>;

/** Keeps a file on this device until the service has it. One that lies there already is named by its key. */
export const keepUpload =
  (file: File | KeptFile, edit: Omit<UploadEdit, 'fileKey'>): AppThunk<KeptUpload> =>
  (_dispatch, getState) => {
    const [userId, draft] = [getCurrentUserId(getState()), keepDraft()];
    const put = (fileKey: string) => draft.put({ userId, boardId: UPLOADS }, { ...edit, fileKey });
    if ('fileKey' in file) put(file.fileKey);
    const [{ fileKey, isKept }] = 'fileKey' in file ? [file] : keepFiles([file], ([key]) => put(key));
    const upload = takeOnUpload({ userId, edit: { ...edit, fileKey }, isKept, draft });
    const timer = setTimeout(askForLastingStorage, USUAL_UPLOAD);
    return {
      ...upload,
      end() {
        clearTimeout(timer);
        upload.end();
      },
    };
  };

/** Tells of a file that the service will not have. It stays on this device until its owner has closed the notice. */
export const offerFile = (fileKey: string, filename: string) =>
  openErrorNotice({
    errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR,
    data: { lostFiles: [{ fileKey, filename }] },
  });
