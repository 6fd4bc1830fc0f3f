import { modalClosed } from '../../../../components/modal/modalActions.ts';
import { ModalName } from '../../../../components/modal/modalConstants.ts';
import { closeSheet } from '../../../../mobile/structural/sheet/sheetActions.ts';
import { SheetType } from '../../../../mobile/structural/sheet/sheetTypes.ts';
import { useAppDispatch } from '../../../../store/storeHooks.ts';
import type { AppThunk } from '../../../../store/storeTypes.ts';

/** The share modal has no route, so it would stay on top of wherever a navigation leads. */
export function useLeaveShareModal() {
  const dispatch = useAppDispatch();
  return (navigation: AppThunk) => {
    dispatch(modalClosed(ModalName.SHARE));
    dispatch(closeSheet(SheetType.Sharing));
    dispatch(navigation);
  };
}
