import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { AsyncResourceStatus } from './asyncResourceConstants.ts';
import type { AsyncResourceEntity } from './asyncResourceTypes.ts';

type MaybeEntity = AsyncResourceEntity | undefined;

export const isAsyncEntityFetching = (entity: MaybeEntity) => Boolean(entity?.fetching);

/** Also true for a cached entity, whose data are not in the store: ask `isAsyncEntityCached` first. */
export const isAsyncEntityFetched = (entity: MaybeEntity) => Boolean(entity?.fetched);

export const isAsyncEntityCached = (entity: MaybeEntity) => entity?.status === AsyncResourceStatus.CACHED;

/** False while another attempt is in flight. */
export const isAsyncEntityError = (entity: MaybeEntity) => Boolean(entity?.hasError && !entity.fetching);

export const getAsyncEntityError = (entity: MaybeEntity) => entity?.error;
export const getAsyncEntityErrorTime = (entity: MaybeEntity) => entity?.errorTime;

export const isAsyncEntityExpired = (entity: MaybeEntity) => !!entity?.expiry && entity.expiry < getCurrentTime();

/** Whether the entity is due. With `after`, so is whatever was fetched before that time. */
export function shouldFetchAsyncResource(entity: MaybeEntity, after?: number | null) {
  if (entity?.fetching) return false;
  if (!entity?.fetched || !entity.fetchedTime) return true;
  return entity.fetchedTime < (after ?? 0) || isAsyncEntityExpired(entity);
}
