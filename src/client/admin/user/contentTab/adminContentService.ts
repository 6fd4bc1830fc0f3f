import { http } from '#client/utils/services/http/http.ts';
import type { ElementDeleteResult, OrphanedContentResult, UserContentSearchResult } from '#common/api/adminApi.ts';
import type { HttpRequestOptions } from '#common/utils/http/httpTypes.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { getUserRoute } from '../adminUserService.ts';

const request = async <Body>(userId: string, path: string, options: Omit<HttpRequestOptions, 'url'>) =>
  (await http<Body>({ url: `${getUserRoute(userId)}/${path}`, timeout: 2 * MINUTE, ...options })).data;

export const fetchOrphanedContent = (userId: string, reason: string) =>
  request<OrphanedContentResult>(userId, 'orphaned-content', { params: { reason: encodeURI(reason) } });

export const restoreOrphanedContent = (userId: string, groupId: string) =>
  request(userId, `orphaned-content/${encodeURIComponent(groupId)}/recover`, { method: 'POST' });

export const permanentlyDeleteOrphanedContent = (userId: string, groupId: string) =>
  request(userId, `orphaned-content/${encodeURIComponent(groupId)}`, { method: 'DELETE' });

type ContentQuery = { query?: string; contentType?: string; elementType?: string };

export const adminSearchUserContent = (userId: string, query: ContentQuery, reason: string) =>
  request<UserContentSearchResult>(userId, 'search-content', { params: { ...query, reason: encodeURI(reason) } });

export const deleteElementsByIds = (elementIds: string[], userId: string, full: boolean) =>
  request<Record<string, ElementDeleteResult>>(userId, 'elements', { method: 'DELETE', data: { elementIds, full } });
