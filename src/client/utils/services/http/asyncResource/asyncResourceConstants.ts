/*
 * Holds the vocabulary that the actions, reducers and selectors of the fetch states share. The
 * resource kinds double as the keys of the state. Kinds and statuses are each a constant object
 * and a type of the same name, so one import serves for both.
 */
import { MINUTE } from '#common/utils/timeUtil.ts';

export const RESOURCES_FETCHING = 'RESOURCES_FETCHING';
export const RESOURCES_FETCHED = 'RESOURCES_FETCHED';
export const RESOURCES_CACHED = 'RESOURCES_CACHED';
export const RESOURCES_FETCHED_FROM_CACHE = 'RESOURCES_FETCHED_FROM_CACHE';
export const RESOURCES_UPDATE_FETCHED_TIME = 'RESOURCES_UPDATE_FETCHED_TIME';
export const RESOURCES_FETCH_ERROR = 'RESOURCES_FETCH_ERROR';
export const RESOURCES_MARKED_AS_STALE = 'RESOURCES_MARKED_AS_STALE';

/** The entity of a request that names no ids. */
export const FALLBACK_ENTITY_ID = 'resourceState';

/**
 * A span of time, whereas an entity's `expiry` is a moment compared with the clock. The reducers
 * do not fill it in: they store what the action carries.
 */
export const DEFAULT_ASYNC_RESOURCE_EXPIRY = 30 * MINUTE;

export const AsyncResourceType = {
  elements: 'elements',
  boards: 'boards',
  cloneInstances: 'cloneInstances',
  users: 'users',
  boardPermissions: 'boardPermissions',
  boardEditors: 'boardEditors',
  publishedBoardViewers: 'publishedBoardViewers',
  cms: 'cms',
  contacts: 'contacts',
  notifications: 'notifications',
  history: 'history',
  trash: 'trash',
} as const;
export type AsyncResourceType = (typeof AsyncResourceType)[keyof typeof AsyncResourceType];

export const AsyncResourceStatus = {
  NOT_FETCHED: 'NOT_FETCHED',
  FETCHING: 'FETCHING',
  FETCHED: 'FETCHED',
  /** Held in the local element database, not in the store. */
  CACHED: 'CACHED',
  ERRORED: 'ERRORED',
  STALE: 'STALE',
} as const;
export type AsyncResourceStatus = (typeof AsyncResourceStatus)[keyof typeof AsyncResourceStatus];
