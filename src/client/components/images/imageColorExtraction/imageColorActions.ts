import { updateMultipleElements } from '#client/element/actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '#client/element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '#client/utils/undoRedo/undoRedoConstants.ts';
import type { ElementImage } from '#common/elements/elementModel.ts';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { buildImageUrl } from '#common/media/imageSizeUtils.ts';
import { canSave, canWrite } from '#common/permissions/permissionUtil.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getColorPaletteFromUrl } from './getColorPaletteFromUrl.ts';

/** The element's picture, while it is the one at that address, has no palette and is the user's to change. */
function getImageAwaitingPalette(state: RootState, elementId: string, url: string) {
  const image = asObject<ElementImage | undefined>(getImage(getElementByIdSelector(state, { elementId })));
  const permissions = getElementPermissions(state, { elementId });
  const isWanted = buildImageUrl('regular', image) === url && !image?.colors;
  return isWanted && canWrite(permissions) && canSave(permissions) ? image : undefined;
}

/** The palettes of the last moment, by the element's id. */
const found = new Map<string, { url: string; colors: string[] }>();
let saving: Promise<void> | undefined;

/** Each element is read anew: its picture may have been exchanged meanwhile. */
const saveFoundColors = (): AppThunk => (dispatch, getState) => {
  const updates = [...found].flatMap(([id, { url, colors }]) => {
    const image = getImageAwaitingPalette(getState(), id, url);
    return image ? { id, changes: { image: { ...image, colors } }, expected: { changes: { image } } } : [];
  });
  found.clear();
  saving = undefined;
  if (updates.length > 0)
    dispatch(updateMultipleElements({ updates, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID, silent: true }));
};

/** A scroll may bring hundreds of new pictures into view. Their palettes are saved together, a second's worth at once. */
export const extractElementImageColors =
  (id: string, url: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!getImageAwaitingPalette(getState(), id, url)) return;
    const colors = await getColorPaletteFromUrl(url);
    if (!colors) return;
    found.set(id, { url, colors });
    saving ??= delay(SECOND).then(() => dispatch(saveFoundColors()));
    await saving;
  };
