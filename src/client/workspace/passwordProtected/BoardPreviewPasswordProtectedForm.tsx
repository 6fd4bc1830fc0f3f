import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { usePublishedPermissionId } from '../header/currentBoardHeader/sharing/usePublishedPermissionId.ts';
import { setPublishPreviewPasswordValidated } from '../preview/previewActions.ts';
import { BoardPasswordProtectedFormUI } from './BoardPasswordProtectedFormUI.tsx';
import { validatePreviewPasswordHttp } from './elementPasswordService.ts';

/** The owner has the board anyway: the right password only lets the preview go on. */
export function BoardPreviewPasswordProtectedForm({ board }: { board: ElementLike }) {
  const dispatch = useAppDispatch();
  const permissionId = usePublishedPermissionId(board);

  async function validate(password: string) {
    const { success } = await validatePreviewPasswordHttp({
      elementId: getElementId(board) ?? '',
      permissionId,
      password,
    });
    if (success) dispatch(setPublishPreviewPasswordValidated());
    return success;
  }

  return <BoardPasswordProtectedFormUI onSubmit={validate} />;
}
