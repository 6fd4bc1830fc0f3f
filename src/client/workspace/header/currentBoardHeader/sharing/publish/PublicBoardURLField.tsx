import { StaticURLField } from '#client/components/form/fields/StaticURLField.tsx';
import { StyledFieldInfoText } from '#client/components/form/fields/StyledFieldInfoText.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { NO_CONNECTION_TEXT } from '#client/utils/errorUtil.ts';
import { selectIsVisiblyDisconnected } from '#client/utils/socket/socketConnectionSelector.ts';
import { getPublicLink } from './publicLink.ts';

/** Until its id is known the link would open nothing, so it cannot be copied. The next connection brings it. */
export function PublicBoardURLField({ boardId, permissionId }: { boardId: string; permissionId?: string }) {
  const isCutOff = useAppSelector(selectIsVisiblyDisconnected);
  if (!permissionId && isCutOff) return <StyledFieldInfoText>{NO_CONNECTION_TEXT}</StyledFieldInfoText>;

  return (
    <div inert={!permissionId}>
      <StaticURLField url={getPublicLink(boardId, permissionId ?? '...')} showSpinner={!permissionId} />
    </div>
  );
}
