import { compact } from 'es-toolkit';
import { boardMediaFilter } from '#common/boards/boardMediaFilter.ts';
import { getMediaUrl, isArchiveMailed } from '#common/export/mediaArchive.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { closePopup, openPopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { getShowDownloadOption } from '../../element/file/fileElementUtils.ts';
import { boardVisibleElementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { ExportPopupExportButton } from './ExportPopupExportButton.tsx';
import { exportBoardMedia } from './exportActions.ts';

const getBoardMedia = createShallowSelector(
  getElements,
  (state: RootState, boardId: string) => boardVisibleElementGraphSelector(state)[boardId],
  (elements, ids = []) =>
    compact(ids.map((id) => elements.get(id)))
      .filter(boardMediaFilter)
      .filter(getMediaUrl),
);

export function MediaExportPopupButton({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const media = useAppSelector((state) => getBoardMedia(state, boardId));
  const isAllowed = useAppSelector((state) => !getCurrentUserIsGuest(state) && getShowDownloadOption(state, boardId));

  async function handleExport() {
    await dispatch(exportBoardMedia(boardId));
    dispatch(closePopup(PopupId.EXPORT));
    if (isArchiveMailed(media)) dispatch(openPopup(PopupId.EXPORT_BOARD));
  }

  return (
    <ExportPopupExportButton icon={FileType.ZIP} disabled={!isAllowed || media.length === 0} onExport={handleExport}>
      ZIP of images and files
    </ExportPopupExportButton>
  );
}
