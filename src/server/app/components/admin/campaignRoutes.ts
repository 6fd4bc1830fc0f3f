/*
 * Shows staff which campaigns brought sign-ups, and how much those people share. The sign-ups are
 * grouped by code straight from the user records, and the campaign page, the list of codes and the
 * referral counts all start from that map. Hidden codes have a table of their own, which affects
 * the referrals alone: a hidden campaign can still be opened and listed.
 */
import { meanBy } from 'es-toolkit';
import { countByDay } from '#common/admin/adminInfluencerReferralUtils.ts';
import {
  ADMIN_CAMPAIGNS_ROUTE,
  ADMIN_REFERRALS_ROUTE,
  ADMIN_UTM_CODES_ROUTE,
  type CampaignData,
  type CampaignSignUp,
  type ReferralCounts,
  type ReferralsAnswer,
} from '#common/api/adminApi.ts';
import { objectIdCreationSeconds } from '#common/utils/objectIdUtil.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { flag, text } from '../../parsers.ts';
import { staffRoute } from './staffRoute.ts';

/** Oldest first, by code: the campaign that the sign-up link named, else its source. */
function getSignUpsByCode({ db }: UserCall) {
  // The id of somebody who was invited first is older than their sign-up.
  const rows = db.all<{ _id: string; utm: string; registeredAt: number | null }>(
    `SELECT id AS _id, record -> '$.acquisition.utm' AS utm,
       (SELECT min(timestamp) FROM account_activity WHERE user_id = users.id AND activity_type = 'REGISTER') AS registeredAt
     FROM readable_users AS users WHERE utm != '{}' ORDER BY id`,
  );

  // Codes are free text from a link. In a Map even __proto__ is a key like any other.
  const byCode = new Map<string, CampaignSignUp[]>();
  for (const { _id, utm: json, registeredAt } of rows) {
    const utm: CampaignSignUp['utm'] = JSON.parse(json);
    // An empty campaign falls back to the source, too, which ?? wouldn't do.
    const code = utm.utm_campaign || utm.utm_source;
    if (!code) continue;
    if (!byCode.has(code)) byCode.set(code, []);
    // Without a logged registration, the time in the id has to do. It is in seconds and becomes
    // milliseconds like the logged one.
    byCode.get(code)?.push({ _id, utm, createdAt: registeredAt ?? objectIdCreationSeconds(_id) * SECOND });
  }
  return byCode;
}

function getCampaign(call: UserCall): CampaignData {
  const utmCode = call.params.code ?? '';
  // An unknown code gives a campaign with no sign-ups, not a 404.
  const users = getSignUpsByCode(call).get(utmCode) ?? [];
  return { utmCode, signUps: users.length, counts: countByDay(users), users };
}

function countReferrals({ users }: UserCall, utmCode: string, signUps: CampaignSignUp[]): ReferralCounts {
  const all = signUps.map(({ _id, utm }) => ({ medium: utm.utm_medium, contacts: users.getShareCounts(_id).size }));
  const withMedium = all.filter(({ medium }) => medium);
  // With 0, 2 and 4 contacts, two of three people share: the ratio is 0.67 and the multiplier 2.
  // The mean of an empty list is NaN, which becomes 0.
  const getRatio = (people: typeof all) => meanBy(people, ({ contacts }) => Math.sign(contacts)) || 0;
  const getMultiplier = (people: typeof all) => meanBy(people, ({ contacts }) => contacts) || 0;
  return {
    utmCode,
    counts: countByDay(signUps),
    multiplierDataTimestamp: Date.now(),
    sharingRatio: getRatio(all),
    sharingMultiplier: getMultiplier(all),
    sharingRatioExcNone: getRatio(withMedium),
    sharingMultiplierExcNone: getMultiplier(withMedium),
  };
}

/** The referrals are counted at each request: there are too few users for a kept copy to pay. */
function getReferrals(call: UserCall): ReferralsAnswer {
  const hiddenUtmCodes = call.db.all<{ code: string }>('SELECT code FROM hidden_utm_codes').map(({ code }) => code);
  const allCounts = [...getSignUpsByCode(call)]
    .filter(([code]) => !hiddenUtmCodes.includes(code))
    .map(([code, signUps]) => countReferrals(call, code, signUps));
  return { allCounts, hiddenUtmCodes, lastUpdateTime: Date.now() };
}

function setVisibility(call: UserCall) {
  const code = text(call.body.utmCode);
  // Showing a code that isn't hidden, or hiding one twice, changes nothing.
  if (flag(call.body.visible)) call.db.run('DELETE FROM hidden_utm_codes WHERE code = ?', code);
  else call.db.run('INSERT OR IGNORE INTO hidden_utm_codes (code) VALUES (?)', code);
  // Answers with the new counts, so the page needs no second request.
  return getReferrals(call);
}

export const campaignRoutes: Route[] = [
  staffRoute('GET', ADMIN_UTM_CODES_ROUTE, (call) => ({ utmCodes: [...getSignUpsByCode(call).keys()].sort() })),
  staffRoute('GET', `${ADMIN_CAMPAIGNS_ROUTE}/:code`, getCampaign),
  staffRoute('GET', ADMIN_REFERRALS_ROUTE, getReferrals),
  staffRoute('POST', ADMIN_REFERRALS_ROUTE, getReferrals),
  staffRoute('PUT', `${ADMIN_REFERRALS_ROUTE}/visibility`, setVisibility),
];
