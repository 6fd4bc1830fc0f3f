import type { QVElement } from '../elements/elementModel.ts';
import type { UserRecord } from '../users/userModel.ts';

export const ADMIN_USERS_ROUTE = 'admin/users';
export const ADMIN_EXPERIMENTS_ROUTE = 'admin/experiments';
export const ADMIN_CONTENT_REPORTS_ROUTE = 'admin/content-reports';
export const ADMIN_VERSION_RULES_ROUTE = 'admin/app-version-rules/rules';

export type AdminUser = UserRecord & { isLocked?: boolean };

export const ACTIVITY_PAGE_SIZE = 100;

export type UserActivityEntry = {
  _id: string;
  activityType: string;
  timestamp: number;
  ip: string | null;
  userAgent: string | null;
  details: Record<string, unknown>;
};

export const FEATURE_CHOICES = ['unset', 'enabled', 'disabled'] as const;
export type FeatureChoice = (typeof FEATURE_CHOICES)[number];

/** Only users whose flag has changed are counted. */
export type ExperimentUsersResult = { addedUsers: number; removedUsers: number };

/** `addedBy` is a name. */
type RuleOrigin = { reason: string; addedBy: string; addedAt: number };

export type IPAddressRule = RuleOrigin & { ipAddress: string; expiresAt?: number };
export type AddressList = 'banned' | 'allowed';
export const getAddressListRoute = (list: AddressList) => `admin/ip-address/${list}`;

export const ALL_PLATFORMS = 'all';
export const VERSION_MODIFIERS = ['<', '<=', '=', '>=', '>'] as const;

export type AppVersionRule = RuleOrigin & {
  id: string;
  platform: string;
  modifier: (typeof VERSION_MODIFIERS)[number];
  version: string;
};

export const ADMIN_ELEMENTS_ROUTE = 'admin/elements';

/** An element without its content. */
export type AdminElement = Pick<QVElement, 'elementType' | 'location' | 'meta' | 'acl'> & {
  _id: string;
  contentSummary: string;
};

export type ElementDeleteResult = { success: boolean; type?: string; message?: string };

export type SharedBoard = { boardId: string; title: string; owner?: string; permission: number; inTrash: boolean };
