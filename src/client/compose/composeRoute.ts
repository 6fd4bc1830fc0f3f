import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { type LocationQuery, withQuery } from '../routing/locationUtils.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';

const COMPOSE_MODAL_FLOWS = { invite: 'invite', share: 'share' } as const;

/** What each share type lets the recipients do. */
export const SHARE_TYPE_PERMISSIONS = {
  edit: PERMISSION_VALUES.FULL_ACCESS,
  comment: PERMISSION_VALUES.READ_AND_FEEDBACK,
  view: PERMISSION_VALUES.READ_ONLY,
};

type ShareType = keyof typeof SHARE_TYPE_PERMISSIONS;

/** The board that people are invited to, and with what rights. */
export type BoardShare = { boardId: string; type: ShareType };

export const buildShareComposeUrl = (boardId: string, type?: string) =>
  withQuery(ROUTE_PATHS.COMPOSE, { flow: COMPOSE_MODAL_FLOWS.share, id: boardId, type });

const isShareType = (type: string): type is ShareType => Object.hasOwn(SHARE_TYPE_PERMISSIONS, type);

/** Nothing for an invitation to the application alone. An unknown type gives the least. */
export function readBoardShare(query: LocationQuery, currentBoardId: string | null): BoardShare | undefined {
  const { flow, type = 'edit', id } = query;
  const boardId = id || currentBoardId;
  if (flow !== COMPOSE_MODAL_FLOWS.share || !boardId) return undefined;
  return { boardId, type: isShareType(type) ? type : 'view' };
}
