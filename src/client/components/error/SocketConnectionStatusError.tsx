import { type RefObject, useEffect, useRef } from 'react';
import { hasUploads } from '../../element/attachments/attachmentsSelector.ts';
import { VisibleConnectionStatus } from '../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { reloadIfOutdated } from '../../routing/reloadForNewBuild.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { isInTextField, isTyping } from '../../utils/keyboard/keyBindings.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { selectVisibleConnectionStatus } from '../../utils/socket/socketConnectionSelector.ts';
import { LogoSpinner } from '../loaders/LogoSpinner.tsx';
import { getActiveErrorNoticeId } from './errorNoticeSelector.ts';
import './SocketConnectionStatusError.scss';

/** An embedded board has no socket and no overlay. A notice covers the window itself, and may hold the only way out. */
const isOverlayDue = (state: RootState) =>
  selectVisibleConnectionStatus(state) === VisibleConnectionStatus.disconnected &&
  !getCurrentUserIsGuest(state) &&
  !isPlatformIframe(getPlatformDetailsSelector(state)) &&
  !getActiveErrorNoticeId(state);

/**
 * Holds back keys that would delete unseen notes. A text goes on taking them under the cover, and the browser its own.
 */
function useKeysHeldBack() {
  useEffect(() => {
    const holding = new AbortController();
    const { signal } = holding;
    const holdBack = (event: Event) => event.stopPropagation();
    const holdBackOffTexts = (event: Event) => !isTyping(event) && holdBack(event);
    window.addEventListener('keydown', holdBackOffTexts, { capture: true, signal });
    // Keys that a text has no use for are stopped before they reach the shortcuts, which listen on the window.
    document.addEventListener('keydown', holdBack, { signal });
    return () => holding.abort();
  }, []);
}

/** Whatever is dropped lands on the board under the cover, and waits there. */
function useDragsLetThrough(ref: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const setEvents = (pointerEvents: string) => () => {
      if (ref.current) ref.current.style.pointerEvents = pointerEvents;
    };
    window.addEventListener('dragenter', setEvents('none'), options);
    // A drag from outside that leaves the window ends without an event, but until then the pointer sends none.
    for (const type of ['drop', 'dragend', 'pointermove']) window.addEventListener(type, setEvents(''), options);
    return () => listening.abort();
  }, [ref]);
}

function DisconnectedOverlay() {
  const ref = useRef<HTMLDivElement>(null);
  const hasUploadsRef = useUpdatedRef(useAppSelector(hasUploads));
  useEffect(() => {
    if (!isInTextField(document.activeElement)) ref.current?.focus();
    return () => {
      // The service may have been away for an update. A writer gets the new build only once old code is missing.
      if (!isInTextField(document.activeElement) && !hasUploadsRef.current) void reloadIfOutdated();
    };
  }, [hasUploadsRef]);
  useKeysHeldBack();
  useDragsLetThrough(ref);

  return (
    <div ref={ref} className="SocketConnectionStatusError" role="alert" tabIndex={-1}>
      <LogoSpinner />
      <h2>Trying to reconnect...</h2>
      <p>Your last changes are kept on this device.</p>
    </div>
  );
}

export const SocketConnectionStatusError = () => (useAppSelector(isOverlayDue) ? <DisconnectedOverlay /> : null);
