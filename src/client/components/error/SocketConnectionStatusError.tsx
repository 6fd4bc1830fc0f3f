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
export const SocketConnectionStatusError = () =>
  useAppSelector(isOverlayDue) && (
    <div className="SocketConnectionStatusError" role="alert">
      <p>
        <LogoSpinner />
        No connection. Your changes are kept on this device.
      </p>
    </div>
  );
