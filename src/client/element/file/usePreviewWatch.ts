import { useEffect, useRef } from 'react';
import { getColorIsColorful } from '#common/colors/coreColorUtil.ts';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getContentField, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { AS_DETAIL_CARD, FILE_PREVIEW_TIMEOUT } from '#common/files/fileConstants.ts';
import { getFileIsAwaitingPreview } from '#common/files/filePreviewUtils.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';

const LATE_PREVIEW = { previewError: { message: 'Failed to receive preview within the expected time' } };

/** A change that is nobody's edit: there is nothing to undo, and who may not save changes only their own view. */
const settle = (id: string, changes: ElementChanges, sync: boolean) =>
  updateElement({ id, changes, sync, silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID });

/** Gives up on a preview that is overdue, and turns an icon into a card when its preview proves worth a look. */
export function usePreviewWatch({ element, elementId, permissions }: ElementViewProps) {
  const dispatch = useAppDispatch();
  const sync = canSave(permissions);
  const isAwaited = getFileIsAwaitingPreview(element);
  const uploadedTime = getContentField<number>(element, 'uploadedTime') ?? 0;

  useEffect(() => {
    if (!isAwaited) return;
    const delay = Math.min(uploadedTime - getCurrentTime(), 0) + FILE_PREVIEW_TIMEOUT;
    const timer = setTimeout(() => dispatch(settle(elementId, LATE_PREVIEW, sync)), Math.max(delay, 0));
    return () => clearTimeout(timer);
  }, [dispatch, elementId, isAwaited, sync, uploadedTime]);

  const colors = getImage(element)?.colors;
  const hadColors = useRef(Boolean(colors));

  useEffect(() => {
    const isColorful = !hadColors.current && (colors ?? []).filter((color) => getColorIsColorful(color)).length > 1;
    hadColors.current = Boolean(colors);
    if (isColorful && sync && isIconViewMode(element)) dispatch(settle(elementId, AS_DETAIL_CARD, sync));
  });
}
