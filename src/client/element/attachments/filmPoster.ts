import { noop } from 'es-toolkit';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { ATTACHMENT_FILE_TYPES } from '#common/files/fileConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { logger } from '../../logger/logger.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { uploadFileToS3 } from './attachmentsService.ts';

const READ_TIME_LIMIT = 20 * SECOND;
const MAX_WIDTH = 1200;

/** The time of the picture, in seconds. Many films begin with a black one. */
const POSTER_TIME = 1;

/** Waits for an event of the film. Rejects when the browser cannot read it. */
const waitFor = (film: HTMLVideoElement, eventType: string) =>
  new Promise((resolve, reject) => {
    film.addEventListener(eventType, resolve, { once: true });
    film.addEventListener('error', () => reject(film.error), { once: true });
    setTimeout(reject, READ_TIME_LIMIT, new Error('The film could not be read in time'));
  });

async function drawPoster(file: File) {
  const film = Object.assign(document.createElement('video'), { muted: true, src: URL.createObjectURL(file) });
  try {
    await waitFor(film, 'loadeddata');
    film.currentTime = Math.min(POSTER_TIME, film.duration / 2);
    await waitFor(film, 'seeked');

    const scale = Math.min(1, MAX_WIDTH / film.videoWidth);
    const canvas = new OffscreenCanvas(film.videoWidth * scale, film.videoHeight * scale);
    canvas.getContext('2d')?.drawImage(film, 0, 0, canvas.width, canvas.height);
    const blob = await canvas.convertToBlob({ type: 'image/jpeg' });
    return { poster: new File([blob], 'poster.jpeg', { type: blob.type }), width: canvas.width, height: canvas.height };
  } finally {
    URL.revokeObjectURL(film.src);
  }
}

/** Gives a stored film a picture, unless somebody has been faster. Nobody asked for it, so a failure stays silent. */
export const addFilmPoster =
  (id: string, film: File): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      const { poster, width, height } = await drawPoster(film);
      const target = { elementId: id, fileType: ATTACHMENT_FILE_TYPES.IMAGE, imageType: IMAGE_TYPES.FILE };
      const control = { signal: new AbortController().signal, onProgress: noop };
      const original = await uploadFileToS3(poster, target, control);

      const element = getElementByIdSelector(getState(), { elementId: id });
      if (!element || getImage(element)) return;
      const changes = { image: { original, width, height } };
      const expected = { changes: { image: null } };
      dispatch(updateElement({ id, changes, expected, silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    } catch (error) {
      logger.warn('No picture could be made of a film', error);
    }
  };
