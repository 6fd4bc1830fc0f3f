import { StaticURLField } from '../../../../../components/form/fields/StaticURLField.tsx';
import { getPublicLink } from './publicLink.ts';

/** Until its id is known the link would open nothing, so it cannot be copied. */
export const PublicBoardURLField = ({ boardId, permissionId }: { boardId: string; permissionId?: string }) => (
  <div inert={!permissionId}>
    <StaticURLField url={getPublicLink(boardId, permissionId ?? '...')} showSpinner={!permissionId} />
  </div>
);
