import type { BoardPermission } from '../permissions/permissionModel.ts';

export const PERMISSION_TOKENS_ROUTE = 'permissions/token/';

export const getPermissionTokenRoute = (permissionId: string) => `${PERMISSION_TOKENS_ROUTE}${permissionId}`;
export const getValidatePasswordRoute = (boardId: string) => `elements/${boardId}/validate-password`;
export const getValidatePreviewPasswordRoute = (boardId: string) => `elements/${boardId}/validate-preview-password`;
export const getBoardPermissionsRoute = (boardId: string) => `elements/${boardId}/permissions`;

export type PermissionTokenResponse = {
  token: string;
  permissionId: string;
  aclId: string;
  boardId: string;
  value: number;
  passwordProtected: boolean;
};

/** Ids that no longer open anything are left out. `elementIds` are those of the asked elements that the token opens. */
export type PermissionTokensResponse = {
  tokens: { permissionId: string; token: string; aclId: string; elementIds: string[]; passwordProtected?: boolean }[];
};

/** The active links of the board and of the boards above it. */
export type BoardPermissionsResponse = { permissions: BoardPermission[] };

export type ValidatePasswordResponse = { success: false } | { success: true; token: string };
