import type { ElementContent } from '#common/elements/elementModel.ts';
import { getContentField, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { logger } from '../../logger/logger.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';

/** An undo may have left the preview of an earlier address behind. */
const NO_PREVIEW = { link: null, provider: null, mediaType: null, media: null, image: null, favicon: null };

const runningFetches = new Set<string>();

export const setLinkElementUrl = (id: string, url: string) => updateElement({ id, changes: { url, link: null } });

/** No undo step of its own. After a failure the link stays as it is, and is asked for again when it is next drawn. */
export const fetchLinkPreview =
  (id: string, url: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = `${id} ${url}`;
    if (runningFetches.has(key)) return;
    runningFetches.add(key);
    try {
      const preview = (await mediaService.link.fetchLink({ id, url: toLinkUrl(url) ?? url })).data as ElementContent;
      const element = getElementByIdSelector(getState(), { elementId: id });
      if (getUrl(element) !== url || getContentField(element, 'link')) return;

      const changes = { ...NO_PREVIEW, ...preview, showMedia: Boolean(preview.image || preview.media) };
      dispatch(updateElement({ id, changes, silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    } catch (error) {
      logger.warn('Failed to fetch the preview of a link', error);
    } finally {
      runningFetches.delete(key);
    }
  };
