import { compact, limitAsync } from 'es-toolkit';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { requestFileHead } from '#client/utils/services/http/requestFileHead.ts';
import { toPictureUrl } from '#client/utils/storageUrls.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '#client/utils/undoRedo/undoRedoConstants.ts';
import { getFile, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { updateMultipleElements } from '../../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { getLargestImageUrl } from './imageModalUtils.ts';

const REQUESTED_AT_ONCE = 4;

const UNKNOWN_TYPE = /^$|^(application|binary)\/octet-stream/;

const requestInTurn = limitAsync(requestFileHead, REQUESTED_AT_ONCE);

/** The address whose facts are missing, of a picture that this user may change. */
function getUrlWithoutFacts(state: RootState, elementId: string) {
  const element = getElementByIdSelector(state, { elementId });
  const url = getLargestImageUrl(getImage(element));
  const file = getFile(element);
  const isKnown = file?.url === url && !UNKNOWN_TYPE.test(file?.mime ?? '');
  const maySave = validateElementTypeSavePermission(getElementPermissions(state, { elementId }), element);
  return isKnown || !maySave ? undefined : url;
}

/** Adds to images the size and the type of their files, which a picture from elsewhere lacks. */
export const fetchFileFacts =
  (ids: string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (getCurrentUserIsGuest(getState())) return;
    const updates = await Promise.all(
      ids.map(async (id) => {
        const url = getUrlWithoutFacts(getState(), id);
        const facts = url && (await requestInTurn(toPictureUrl(url)));
        if (!facts || facts.error || getUrlWithoutFacts(getState(), id) !== url) return undefined;
        const mime = facts.mime && !UNKNOWN_TYPE.test(facts.mime) ? facts.mime : 'image/jpeg';
        const file = { url, size: facts.size || undefined, mime, modifiedTime: facts.modifiedTime };
        return { id, changes: { file } };
      }),
    );
    const known = compact(updates);
    const options = { silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID };
    if (known.length > 0) dispatch(updateMultipleElements({ updates: known, ...options }));
  };
