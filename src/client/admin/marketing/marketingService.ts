import {
  ADMIN_CAMPAIGNS_ROUTE,
  ADMIN_REFERRALS_ROUTE,
  ADMIN_UTM_CODES_ROUTE,
  type CampaignData,
  type ReferralsAnswer,
} from '#common/api/adminApi.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { http } from '../../utils/services/http/http.ts';

export const fetchAllUtmCodes = async () =>
  (await http<{ utmCodes: string[] }>({ url: ADMIN_UTM_CODES_ROUTE, timeout: 2 * MINUTE })).data.utmCodes;

export const fetchMarketingCampaignData = async (code: string) =>
  (await http<CampaignData>({ url: `${ADMIN_CAMPAIGNS_ROUTE}/${encodeURIComponent(code)}`, timeout: 3 * MINUTE })).data;

export const getInfluencerCounts = async () =>
  (await http<ReferralsAnswer>({ url: ADMIN_REFERRALS_ROUTE, timeout: 2 * MINUTE })).data;

export const setVisibleInfluencerCode = (data: { utmCode: string; visible: boolean }) =>
  http({ method: 'PUT', url: `${ADMIN_REFERRALS_ROUTE}/visibility`, data });
