import { StaticURLField } from '../../../../../components/form/fields/StaticURLField.tsx';
import { StyledFieldInfoText } from '../../../../../components/form/fields/StyledFieldInfoText.tsx';
import { VisibleConnectionStatus } from '../../../../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import { NO_CONNECTION_TEXT } from '../../../../../utils/errorUtil.ts';
import { selectVisibleConnectionStatus } from '../../../../../utils/socket/socketConnectionSelector.ts';
import { getPublicLink } from './publicLink.ts';

/** Until its id is known the link would open nothing, so it cannot be copied. The next connection brings it. */
export function PublicBoardURLField({ boardId, permissionId }: { boardId: string; permissionId?: string }) {
  const isCutOff = useAppSelector(
    (state) => selectVisibleConnectionStatus(state) === VisibleConnectionStatus.disconnected,
  );
  if (!permissionId && isCutOff) return <StyledFieldInfoText>{NO_CONNECTION_TEXT}</StyledFieldInfoText>;

  return (
    <div inert={!permissionId}>
      <StaticURLField url={getPublicLink(boardId, permissionId ?? '...')} showSpinner={!permissionId} />
    </div>
  );
}
