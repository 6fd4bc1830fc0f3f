import type { ElementContent, MaybeElement } from '#common/elements/elementModel.ts';
import { getImage, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { urlValidator } from '#common/validation/validators/textValidators.ts';
import { logger } from '../../logger/logger.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { hasCurrentPreview } from './linkPreview.ts';

export const LINK_URL_EDITOR_KEY = 'LINK_URL';

const NO_PREVIEW = { link: null, provider: null, mediaType: null, media: null, image: null, favicon: null };

const runningFetches = new Set<string>();

export const setLinkElementUrl = (id: string, url: string) => updateElement({ id, changes: { url } });

/** The address in an entered text. Nothing for a text that is no address. */
export const parseEnteredUrl = (text: string) =>
  urlValidator(text.trim(), { allowIPAddress: true }) ? undefined : toLinkUrl(text.trim());

/** Saves what was typed before an empty link had its field. Return ends the address. */
export const enterFirstLinkUrl =
  (id: string, typed: string): AppThunk =>
  (dispatch, getState) => {
    const url = parseEnteredUrl(typed.split('\n')[0]);
    if (url && !getUrl(getElementByIdSelector(getState(), { elementId: id }))) dispatch(setLinkElementUrl(id, url));
  };

function getPreviewChanges(element: MaybeElement, preview: ElementContent) {
  const changes = { ...NO_PREVIEW, ...preview };
  // Only a picture that somebody has put there has an original, and it could not be fetched again.
  const { image, ...withoutImage } = changes;
  return getImage(element)?.original ? withoutImage : { ...changes, showMedia: Boolean(image || changes.media) };
}

/**
 * Fetches the preview. That is no undo step, unless the user has asked for a fresh one. After a failure the link stays
 * as it is, and is asked for again when it is next drawn or the connection returns.
 */
export const fetchLinkPreview =
  (id: string, url: string, { isRefresh = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = `${id} ${url}`;
    if (runningFetches.has(key)) return;
    runningFetches.add(key);
    try {
      const preview = (await mediaService.link.fetchLink({ id, url: toLinkUrl(url) ?? url })).data as ElementContent;
      const element = getElementByIdSelector(getState(), { elementId: id });
      if (getUrl(element) !== url || (hasCurrentPreview(element) && !isRefresh)) return;

      const options = isRefresh ? {} : { silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID };
      const expected = { changes: { image: null } };
      dispatch(updateElement({ id, changes: getPreviewChanges(element, preview), expected, ...options }));
    } catch (error) {
      logger.warn('Failed to fetch the preview of a link', error);
    } finally {
      runningFetches.delete(key);
    }
  };
