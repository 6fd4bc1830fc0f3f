import { compact, delay } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { boardMediaFilter } from '#common/boards/boardMediaFilter.ts';
import { getMediaUrl } from '#common/export/mediaArchive.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { closePopup, openPopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { getShowDownloadOption } from '../../element/file/fileElementUtils.ts';
import { boardVisibleElementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getDesktopIntegration } from '../../platform/environment.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { ExportPopupExportButton, ExportStage, type ShowStage, showWaiting } from './ExportPopupExportButton.tsx';
import { exportBoardMedia, isOwnArchive } from './exportActions.ts';
import { getBoardExports } from './exportSelector.ts';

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

  const onFinishedRef = useRef<() => void>(undefined);
  const hasFinished = useAppSelector((state) => getBoardExports(state).some(isOwnArchive));
  useEffect(() => {
    if (hasFinished) onFinishedRef.current?.();
  }, [hasFinished]);

  /** A small archive is waited for here. Of a large one the toast tells, and a mail. */
  async function handleExport(showStage: ShowStage) {
    // The news that the archive is finished may overtake the answer to the order.
    let isFinished = false;
    const finished = new Promise<void>((resolve) => {
      onFinishedRef.current = () => {
        isFinished = true;
        resolve();
      };
    });
    const isMailed = await dispatch(exportBoardMedia(boardId, showWaiting(showStage)));
    showStage(ExportStage.GENERATING);
    if (isMailed || getDesktopIntegration()) dispatch(closePopup(PopupId.EXPORT));
    if (!isMailed) await Promise.race([finished, delay(MINUTE)]);
    else if (!isFinished) dispatch(openPopup(PopupId.EXPORT_BOARD));
  }

  return (
    <ExportPopupExportButton icon={FileType.ZIP} disabled={!isAllowed || media.length === 0} onExport={handleExport}>
      ZIP of images and files
    </ExportPopupExportButton>
  );
}
