import type { QVElement } from '../elements/elementModel.ts';
import type { ElementType } from '../elements/elementTypes.ts';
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
  /** The file is removed a while after the element was deleted. A restore does not bring it back. */
  isFileGone?: boolean;
};

export type AdminElements = Partial<Record<string, AdminElement>>;

/** The group has the id of the parent that is gone. */
export type OrphanedContentGroupData = { id: string; lastUpdateTimestamp: number; childrenIds: string[] };
export type OrphanedContentResult = { groups: OrphanedContentGroupData[]; elements: AdminElements };

export const ADMIN_SEARCH_CONTENT_TYPES = {
  TITLES: 'titles',
  TEXT_CONTENT: 'text-content',
  CAPTION_CONTENT: 'caption-content',
} as const;
export const MAX_CONTENT_SEARCH_RESULTS = 200;
export type UserContentSearchResult = {
  searchResults: string[];
  elements: AdminElements;
  /** The ancestors of each element that was found, the nearest first. */
  ancestorIdsMap: Partial<Record<string, string[]>>;
};

export type DeletedAssetResult = { s3Key: string; success: boolean; code?: string; message?: string };
export type ElementDeleteResult = { success: boolean; type?: string; message?: string; assets?: DeletedAssetResult[] };

export type SharedBoard = { boardId: string; title: string; owner?: string; permission: number; inTrash: boolean };

export const ADMIN_ACCESS_LOG_ROUTE = 'admin/access-log';
export const ACCESS_LOG_PAGE_SIZE = 100;
/** The target is a user or an element. */
export type AccessLogEntry = { id: number; staffId: string; targetId: string; reason: string; time: number };

export const ADMIN_FEEDBACK_ROUTE = 'admin/ai/feedback-reports';
export const FEEDBACK_PAGE_SIZE = 100;
export const ModerationReportStatusCodes = { OPEN: 'Open', RESOLVED: 'Resolved' } as const;

export const ADMIN_ICONS_ROUTE = 'admin/icons';
export const ICONS_PAGE_SIZE = 50;
export type ManagedIcon = { id: string; png: string; fallback: boolean; keywords: string[] };

export const ADMIN_UTM_CODES_ROUTE = 'admin/influencers/utm-codes';
export const ADMIN_CAMPAIGNS_ROUTE = 'admin/marketing-campaigns';
export const ADMIN_REFERRALS_ROUTE = 'admin/influencers/referrals';
export type CampaignSignUp = { _id: string; createdAt: number; utm: Partial<Record<string, string>> };
/** Counts by day in UTC, written as "yyyy-mm-dd". */
export type DailyCounts = Partial<Record<string, number>>;
export type CampaignData = { utmCode: string; signUps: number; counts: DailyCounts; users: CampaignSignUp[] };

/** Fields that end in "ExcNone" leave out the sign-ups that name no medium. */
export type ReferralCounts = {
  utmCode: string;
  counts?: DailyCounts;
  multiplierDataTimestamp?: number;
  /** The part of those who signed up that shares a board with somebody. */
  sharingRatio?: number;
  sharingRatioExcNone?: number;
  /** With how many people those who signed up share, on average. */
  sharingMultiplier?: number;
  sharingMultiplierExcNone?: number;
};
export type ReferralsAnswer = { allCounts: ReferralCounts[]; lastUpdateTime: number; hiddenUtmCodes: string[] };

export const ADMIN_DIGEST_ROUTE = 'admin/activity-digest';
export type BoardEvent = {
  boardId: string;
  elementId: string;
  elementType: ElementType;
  actorId: string;
  time: number;
};
export type DigestComputation = { data: { inputCount: number; usedCount: number }; template: string };
export type DigestAnswer = { expected: DigestComputation; cached: DigestComputation; missingBoardEvents: BoardEvent[] };
