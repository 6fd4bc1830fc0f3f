import { useEffect, useRef } from 'react';
import { VisibleConnectionStatus } from '../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { reloadIfOutdated } from '../../routing/reloadForNewBuild.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { selectVisibleConnectionStatus } from '../../utils/socket/socketConnectionSelector.ts';
import { LogoSpinner } from '../loaders/LogoSpinner.tsx';
import { getActiveErrorNoticeId } from './errorNoticeSelector.ts';
import './SocketConnectionStatusError.scss';

/** An embedded board has no socket. A notice covers the window itself, and may hold the only way out. */
const isOverlayDue = (state: RootState) =>
  selectVisibleConnectionStatus(state) === VisibleConnectionStatus.disconnected &&
  !getCurrentUserIsGuest(state) &&
  !isPlatformIframe(getPlatformDetailsSelector(state)) &&
  !getActiveErrorNoticeId(state);

/** Whoever was typing is likely to go on, and the next Backspace would delete the note. The browser's own keys work on. */
function useKeysHeldBack() {
  useEffect(() => {
    const holdBack = (event: KeyboardEvent) => event.stopPropagation();
    window.addEventListener('keydown', holdBack, { capture: true });
    return () => window.removeEventListener('keydown', holdBack, { capture: true });
  }, []);
}

function DisconnectedOverlay() {
  const ref = useRef<HTMLDivElement>(null);
  useEffect(() => {
    ref.current?.focus();
    // The service may have been away for an update. Nobody is in the middle of anything yet.
    return () => void reloadIfOutdated();
  }, []);
  useKeysHeldBack();

  return (
    <div ref={ref} className="SocketConnectionStatusError" role="alert" tabIndex={-1}>
      <LogoSpinner />
      <h2>Trying to reconnect...</h2>
      <p>Your last changes are kept on this computer.</p>
    </div>
  );
}

export const SocketConnectionStatusError = () => (useAppSelector(isOverlayDue) ? <DisconnectedOverlay /> : null);
