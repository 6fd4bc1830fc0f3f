import { attemptAsync, limitAsync } from 'es-toolkit';
import type { ElementContent, MaybeElement } from '#common/elements/elementModel.ts';
import { getImage, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { urlValidator } from '#common/validation/validators/textValidators.ts';
import { logger } from '../../logger/logger.ts';
import { parseOwnUrl } from '../../routing/boardLinks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getResponseStatusCode } from '../../utils/errorUtil.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getBoardSummariesMapSelector } from '../board/summary/boardSummariesSelector.ts';
import { getElementByIdSelector, getElements } from '../selectors/elementSelector.ts';
import { hasCurrentPreview } from './linkPreview.ts';

export const LINK_URL_EDITOR_KEY = 'LINK_URL';

const NO_PREVIEW = { link: null, provider: null, mediaType: null, media: null, image: null, favicon: null };

const runningFetches = new Set<string>();

/** In milliseconds. The service fetches only so many addresses a minute for one person. */
const BUSY_DELAY = 10 * SECOND;

/** A few at a time: the others wait behind those that the service is too busy for. */
const inTurn = limitAsync((fetch: () => Promise<ElementContent | undefined>) => fetch(), 4);

/** An undo may take the link itself while its address is being entered. */
export const setLinkElementUrl =
  (id: string, url: string): AppThunk =>
  (dispatch, getState) => {
    if (getElements(getState()).has(id)) dispatch(updateElement({ id, changes: { url } }));
  };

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

/** The service would fetch the page as a stranger, to whom a board has no title. */
function getBoardPreview(state: RootState, url: string): ElementContent | undefined {
  const boardId = parseOwnUrl(url)?.pathname.split('/')[1] ?? '';
  const title = getBoardSummariesMapSelector(state)[boardId]?.title;
  return title ? { link: { url, title } } : undefined;
}

/**
 * Fetches the preview. That is no undo step, unless the user has asked for a fresh one. A service that is too busy is asked
 * again until it has time. After any other failure the link stays
 * as it is, and is asked for again when it is next drawn or the connection returns.
 */
export const fetchLinkPreview =
  (id: string, url: string, { isOwn = false, isRefresh = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = `${id} ${url}`;
    if (runningFetches.has(key)) return;
    runningFetches.add(key);
    const address = toLinkUrl(url) ?? url;
    const getElement = () => getElementByIdSelector(getState(), { elementId: id });
    const isWanted = () => getUrl(getElement()) === url && (isRefresh || !hasCurrentPreview(getElement()));

    async function fetch() {
      while (isWanted()) {
        const [error, answer] = await attemptAsync(() => mediaService.link.fetchLink({ id, url: address }));
        if (answer) return answer.data as ElementContent;
        if (getResponseStatusCode(error) !== 429) throw error;
        await delay(BUSY_DELAY);
      }
    }

    try {
      // Nobody tells others the title of a board by merely selecting a link that somebody else has put there.
      const boardPreview = isOwn || isRefresh ? getBoardPreview(getState(), address) : undefined;
      const preview = boardPreview ?? (await inTurn(fetch));
      if (!preview || !isWanted()) return;

      const options = isRefresh ? {} : { silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID };
      const expected = { changes: { image: null } };
      dispatch(updateElement({ id, changes: getPreviewChanges(getElement(), preview), expected, ...options }));
    } catch (error) {
      logger.warn('Failed to fetch the preview of a link', error);
    } finally {
      runningFetches.delete(key);
    }
  };
