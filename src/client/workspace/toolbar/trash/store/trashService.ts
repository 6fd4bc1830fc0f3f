import { http } from '#client/utils/services/http/http.ts';
import {
  type ShortcutTargetsResponse,
  TRASH_ROUTE,
  TRASH_SHORTCUT_TARGETS_ROUTE,
  type TrashQuery,
  type TrashResponse,
} from '#common/api/trashApi.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';

type TrashRequest = { before?: number; otherUsers: boolean; query?: string };

export async function fetchTrashService({ before, otherUsers, query }: TrashRequest) {
  const params: TrashQuery = { before, 'other-users': otherUsers, query };
  return (await http<TrashResponse>({ url: TRASH_ROUTE, params, timeout: MINUTE })).data;
}

export const fetchShortcutTargetsService = async () =>
  (await http<ShortcutTargetsResponse>({ url: TRASH_SHORTCUT_TARGETS_ROUTE, timeout: MINUTE })).data.boards;

export const emptyTrashService = () => http({ url: TRASH_ROUTE, method: METHODS.DELETE });
