import { modalClosed } from '#client/components/modal/modalActions.ts';
import { ModalName } from '#client/components/modal/modalConstants.ts';
import { closeSheet } from '#client/mobile/structural/sheet/sheetActions.ts';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';

/** The share modal has no route, so it would stay on top of wherever a navigation leads. */
export function useLeaveShareModal() {
  const dispatch = useAppDispatch();
  return (navigation: AppThunk) => {
    dispatch(modalClosed(ModalName.SHARE));
    dispatch(closeSheet(SheetType.Sharing));
    dispatch(navigation);
  };
}
