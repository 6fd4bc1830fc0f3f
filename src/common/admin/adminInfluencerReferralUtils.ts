import { countBy, partition, range, sortBy } from 'es-toolkit';
import type { CampaignSignUp, DailyCounts, ReferralCounts } from '../api/adminApi.ts';
import { DAY } from '../utils/timeUtil.ts';

const PERIOD_DAYS = 30;

export type MonthlyCounts = Omit<ReferralCounts, 'counts'> & {
  firstCountDateKey: string | null;
  monthlyTotals: number[];
};

const toDateKey = (time: number) => new Date(time).toISOString().slice(0, 10);

export const countByDay = (signUps: CampaignSignUp[]): DailyCounts =>
  countBy(signUps, ({ createdAt }) => toDateKey(createdAt));

export const getFirstCountDateKey = (counts: DailyCounts = {}) =>
  Object.keys(counts)
    .sort()
    .find((key) => counts[key]) ?? null;

/** The days from the first one on, up to the one in which `until` lies. */
export function getDateKeys(firstKey: string, until: number) {
  const keys: string[] = [];
  for (let time = Date.parse(firstKey); time < until; time += DAY) keys.push(toDateKey(time));
  return keys;
}

/** Periods run from the first counted day until tomorrow. The last is the unfinished one, even with no day in it. */
export function parseIndividualInfluencerCounts(
  { counts = {}, ...figures }: ReferralCounts,
  now: number,
): MonthlyCounts {
  const firstCountDateKey = getFirstCountDateKey(counts);
  if (!firstCountDateKey) return { utmCode: figures.utmCode, firstCountDateKey, monthlyTotals: [] };

  const days = getDateKeys(firstCountDateKey, now + DAY);
  const monthlyTotals = range(Math.floor(days.length / PERIOD_DAYS) + 1).map((period) =>
    days.slice(period * PERIOD_DAYS, (period + 1) * PERIOD_DAYS).reduce((total, key) => total + (counts[key] ?? 0), 0),
  );
  return { ...figures, firstCountDateKey, monthlyTotals };
}

/** Sorted by start, the earliest first; codes without a count come last. */
export function getInfluencerMonthlyCounts(allCounts: ReferralCounts[], now = Date.now()) {
  const folded = allCounts.map((counts) => parseIndividualInfluencerCounts(counts, now));
  const [started, idle] = partition(folded, ({ firstCountDateKey }) => firstCountDateKey !== null);
  return [...sortBy(started, ['firstCountDateKey']), ...idle];
}

export const getMonthIndexes = (rows: MonthlyCounts[]) =>
  range(rows.reduce((most, { monthlyTotals }) => Math.max(most, monthlyTotals.length), 0));

/** A code can be made up by any visitor, so it must neither break the columns nor become a formula. */
function toCsvField(value: string | number) {
  const text = String(value).replace(/^[=+\-@\t\r]/, "'$&");
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function createInfluencerCSVData(allCounts: ReferralCounts[], now = Date.now()) {
  const rows = getInfluencerMonthlyCounts(allCounts, now);
  return [
    ['UTM Code', 'Start date', ...getMonthIndexes(rows)],
    ...rows.map(({ utmCode, firstCountDateKey, monthlyTotals }) => [
      utmCode,
      firstCountDateKey ?? '',
      ...monthlyTotals,
    ]),
  ]
    .map((fields) => fields.map(toCsvField).join(','))
    .join('\n');
}
