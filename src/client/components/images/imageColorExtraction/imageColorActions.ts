import type { ElementImage } from '#common/elements/elementModel.ts';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { buildImageUrl } from '#common/media/imageSizeUtils.ts';
import { canSave, canWrite } from '#common/permissions/permissionUtil.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { updateElement } from '../../../element/actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../../store/storeTypes.ts';
import { getElementPermissions } from '../../../utils/permissions/permissionsSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../../utils/undoRedo/undoRedoConstants.ts';
import { getColorPaletteFromUrl } from './getColorPaletteFromUrl.ts';

/** The element's picture, while it is the one at that address, has no palette and is the user's to change. */
function getImageAwaitingPalette(state: RootState, elementId: string, url: string) {
  const image = asObject<ElementImage | undefined>(getImage(getElementByIdSelector(state, { elementId })));
  const permissions = getElementPermissions(state, { elementId });
  const isWanted = buildImageUrl('regular', image) === url && !image?.colors;
  return isWanted && canWrite(permissions) && canSave(permissions) ? image : undefined;
}

export const extractElementImageColors =
  (id: string, url: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!getImageAwaitingPalette(getState(), id, url)) return;
    const colors = await getColorPaletteFromUrl(url);

    // The element is read anew: its picture may have been exchanged meanwhile.
    const image = getImageAwaitingPalette(getState(), id, url);
    if (!colors || !image) return;
    dispatch(
      updateElement({
        id,
        changes: { image: { ...image, colors } },
        transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID,
        silent: true,
      }),
    );
  };
