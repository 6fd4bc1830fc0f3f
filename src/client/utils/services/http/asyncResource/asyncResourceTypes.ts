import type { ErrorDetails } from '#client/utils/errorUtil.ts';
import type { AsyncResourceStatus, AsyncResourceType } from './asyncResourceConstants.ts';

export type AsyncResourceError = ErrorDetails;

export type TrashPageMarks = { hasMore?: boolean; hasOlderTrash?: boolean; earliestTimestamp?: number };

type BoardFetchMarks = {
  /** The service's time of the last answer that left nothing out. Live changes, which may have gaps, do not move it. */
  completeTime?: number;
  /** When the board was made in this client. It goes once the service has answered for the board. */
  createdTime?: number;
};

/** The fetch state of one remote entity. */
export type AsyncResourceEntity = {
  id: string;
  status: AsyncResourceStatus;
  fetching: boolean;
  fetched: boolean;
  /** The time as of which the data are known to be current. */
  fetchedTime?: number;
  /** An entity without an expiry never falls due by itself. */
  expiry?: number;
  /** Set when the entity was created here, not fetched. */
  creationTime?: number;
  hasError: boolean;
  error?: AsyncResourceError;
  errorTime?: number;
  /** Failures in a row. */
  errorCount: number;
  meta?: BoardFetchMarks & TrashPageMarks & { clearing?: boolean; fetched?: boolean };
};

/** The entities of one kind, by id. */
export type AsyncResourceEntities = Readonly<Record<string, AsyncResourceEntity>>;

export type AsyncResourcesState = Readonly<Partial<Record<AsyncResourceType, AsyncResourceEntities>>>;
