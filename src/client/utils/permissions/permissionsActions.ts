import type { BoardPermission } from '#common/permissions/permissionModel.ts';
import {
  BOARD_PERMISSION_LOAD,
  PERMISSION_ID_ASSOCIATE_TO_BOARD,
  PERMISSION_TOKEN_SET,
} from './permissionsConstants.ts';

/** Takes the service's answer to a token request or to a right password as it stands. */
export const setPermissionToken = ({ token, passwordProtected }: { token: string; passwordProtected?: boolean }) =>
  ({ type: PERMISSION_TOKEN_SET, token, passwordProtected }) as const;

/** The id is exchanged for a token by the first fetch that needs it. */
export const associatePermissionIdToBoard = ({ permissionId, boardId }: { permissionId: string; boardId: string }) =>
  ({ type: PERMISSION_ID_ASSOCIATE_TO_BOARD, permissionId, boardId }) as const;

export const loadBoardPermissions = ({ permissions }: { permissions: BoardPermission[] }) =>
  ({ type: BOARD_PERMISSION_LOAD, permissions }) as const;

export type PermissionsAction = ReturnType<
  typeof setPermissionToken | typeof associatePermissionIdToBoard | typeof loadBoardPermissions
>;
