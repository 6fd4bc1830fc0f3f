import { useSyncExternalStore } from 'react';
import { getCurrentBoardError, isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { unsavedRecords } from '../../offline/unsaved/unsavedRecords.ts';
import { isPlatformDesktopAppMode, isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { isNetworkError } from '../../utils/errorUtil.ts';
import { giveWay } from '../../utils/keyboard/giveWay.ts';
import { selectIsSocketSilent, selectIsVisiblyDisconnected } from '../../utils/socket/socketConnectionSelector.ts';
import { LogoSpinner } from '../loaders/LogoSpinner.tsx';
import './SocketConnectionStatusError.scss';

function getSentence(state: RootState, isUnkept: boolean) {
  if (isPlatformIframe(getPlatformDetailsSelector(state))) return undefined;
  // A guest has no socket, whose loss could be told. The board is asked for anew every few seconds instead.
  if (getCurrentUserIsGuest(state)) {
    const isOutdated = isCurrentBoardFetched(state) && isNetworkError(getCurrentBoardError(state));
    return isOutdated ? 'No connection. The board may have changed since.' : undefined;
  }
  if (!selectIsVisiblyDisconnected(state)) {
    // Elsewhere the board's header says so. A phone has no room for it there.
    const isUntold = selectIsSocketSilent(state) && !isPlatformDesktopAppMode(getPlatformDetailsSelector(state));
    return isUntold ? 'Trying to reconnect...' : undefined;
  }
  return `No connection. ${isUnkept ? 'Changes are lost if this page closes.' : 'Your changes are kept on this device.'}`;
}

/** Lies over the whole window and takes nothing from it: people go on with their work for as long as the line is away. */
export function SocketConnectionStatusError() {
  const isUnkept = useSyncExternalStore(unsavedRecords.watchFailing, unsavedRecords.isFailing);
  const sentence = useAppSelector((state) => getSentence(state, isUnkept));
  return (
    sentence && (
      <div className="SocketConnectionStatusError" role="alert">
        <p ref={giveWay}>
          <LogoSpinner />
          {sentence}
        </p>
      </div>
    )
  );
}
