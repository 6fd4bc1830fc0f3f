import { useSyncExternalStore } from 'react';
import { unsavedRecords } from '../../offline/unsaved/unsavedRecords.ts';
import { VisibleConnectionStatus } from '../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { selectVisibleConnectionStatus } from '../../utils/socket/socketConnectionSelector.ts';
import { LogoSpinner } from '../loaders/LogoSpinner.tsx';
import './SocketConnectionStatusError.scss';

/** An embedded board has no socket, whose loss could be told. */
const isOverlayDue = (state: RootState) =>
  selectVisibleConnectionStatus(state) === VisibleConnectionStatus.disconnected &&
  !getCurrentUserIsGuest(state) &&
  !isPlatformIframe(getPlatformDetailsSelector(state));

/** Lies over the whole window and takes nothing from it: people go on with their work for as long as the line is away. */
export function SocketConnectionStatusError() {
  const isUnkept = useSyncExternalStore(unsavedRecords.watchFailing, unsavedRecords.isFailing);
  if (!useAppSelector(isOverlayDue)) return null;
  return (
    <div className="SocketConnectionStatusError" role="alert">
      <p>
        <LogoSpinner />
        No connection. {isUnkept ? 'Changes are lost if this page closes.' : 'Your changes are kept on this device.'}
      </p>
    </div>
  );
}
