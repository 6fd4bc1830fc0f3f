import { ICONS_ROUTE } from '#common/icons/iconConstants.ts';
import type { IconSearchAnswer } from '#common/icons/iconTypes.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { http } from '../../utils/services/http/http.ts';

const SEARCH_TIMEOUT = 15 * SECOND;

export const searchForIcon = (search: string | undefined, count: number, queryType?: string) =>
  http<IconSearchAnswer>({
    url: ICONS_ROUTE,
    params: { search: search?.toLowerCase(), queryType, count },
    timeout: SEARCH_TIMEOUT,
  });
