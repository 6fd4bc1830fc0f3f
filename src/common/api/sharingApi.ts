import type { BoardPermission } from '../permissions/permissionModel.ts';
import type { UserProfile } from '../users/userModel.ts';

export const getShareRoute = (boardId: string) => `elements/${boardId}/share`;
export const getEditorsRoute = (boardId: string) => `elements/${boardId}/editors`;
export const getEditorRoute = (boardId: string, userId: string) => `${getEditorsRoute(boardId)}/${userId}`;
export const getOwnerRoute = (boardId: string) => `elements/${boardId}/owner`;
export const getPublishRoute = (boardId: string) => `elements/${boardId}/publish`;
export const getPublishPasswordRoute = (boardId: string) => `${getPublishRoute(boardId)}/password`;
export const getPublishResetRoute = (boardId: string) => `${getPublishRoute(boardId)}/reset`;
export const getPublicEditRoute = (boardId: string) => `elements/${boardId}/public-edit`;
export const getViewsRoute = (boardId: string) => `elements/${boardId}/views`;

export type ShareRequest = {
  addUserIds?: readonly string[];
  addNewUserEmails?: readonly string[];
  /** Full access unless another value is given. */
  permissions?: number;
  message?: string;
};

/** A time is 0 for what has never happened. */
export type BoardEditorTimes = {
  userId: string;
  lastEdit: number;
  lastView: number;
  hasViewedParent: boolean;
  /** The last email to the user's address was refused for good. */
  isUnreachable?: boolean;
};

/** `users` names everybody on the list, also those who are not the asker's contacts. */
export type EditorsResponse = { editors: BoardEditorTimes[]; users: Record<string, UserProfile> };

export type PublishResponse = { permission: BoardPermission };

type Visits = { elementId: string; lastView: number; viewCount: number };
type UserNavigationRecord = Visits & { viewer: UserProfile };
export type GuestNavigationRecord = Visits & { deviceId: string };
export type ViewsResponse = { views: UserNavigationRecord[]; guestViews: GuestNavigationRecord[] };
