import { useEffect, useState } from 'react';
import { closePopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { getBoardExports } from './exportSelector.ts';

const getAnnouncement = () =>
  getClientConfig().hasMailServer ? "we'll email you a link when it's ready" : "the download starts when it's ready";

/** An archive may be finished long after its popup has closed, and on another board. */
export function ExportingZipContainer() {
  const dispatch = useAppDispatch();
  const archives = useAppSelector(getBoardExports);
  const isGenerating = useAppSelector(popupOpenSelector(PopupId.EXPORT_BOARD));
  const [hasFailed, setHasFailed] = useState(false);

  useEffect(() => {
    if (archives.isEmpty()) return;
    loadOnceServed(() => import('./exportActions.ts'))
      .then(({ takeFinishedArchives }) => dispatch(takeFinishedArchives()))
      .catch(() => setHasFailed(true));
  }, [dispatch, archives]);

  if (!isGenerating && !hasFailed) return null;
  return (
    <Toast className="ExportingZipAlertToast">
      {hasFailed ? 'The ZIP file could not be downloaded' : `Generating ZIP file, ${getAnnouncement()}`}
      <ToastDismissButton
        onClick={() => (hasFailed ? setHasFailed(false) : dispatch(closePopup(PopupId.EXPORT_BOARD, false)))}
      />
    </Toast>
  );
}
