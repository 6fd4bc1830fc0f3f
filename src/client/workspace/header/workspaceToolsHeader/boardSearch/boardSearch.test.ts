import { expect, it } from 'vitest';
import type { BoardSearchResponse, BoardSearchResult } from '#common/api/searchApi.ts';
import { HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import { getStructuredSearchResults } from './boardSearchListItems.ts';
import { getBoardSearchResultEntryBreadcrumbs } from './boardSearchResultEntryUtils.ts';

const NOW = 1e12;

function respond(ages: number[], fields: Partial<BoardSearchResponse> = {}): BoardSearchResponse {
  const results = ages.map(
    (age, index): BoardSearchResult => ({
      ...{ _id: `b${index + 1}`, board: {}, innerHits: [], elementCounts: {}, ancestors: [], userIds: [], score: 0 },
      ...{ viewedTime: Number.isFinite(age) ? NOW - age : 0, modifiedTime: 0 },
    }),
  );
  return { results, offset: 0, size: ages.length, total: ages.length, sort: 'viewed', timestamp: NOW, ...fields };
}

it.each([
  [[2 * HOUR, 3 * HOUR, 3 * HOUR + MINUTE, Infinity], { total: 9 }, 'b1|3 hours ago|b2|b3|Never viewed|b4|fetch_more'],
  [[HOUR, Infinity], { sort: 'modified' as const }, 'b1|b2'],
  [[], { total: 5 }, ''],
])('lists boards of the ages %j with %j as %s', (ages, fields, expected) => {
  const items = getStructuredSearchResults(respond(ages, fields));
  expect(items.map((item) => (item.type === 'date' ? item.description : item._id)).join('|')).toBe(expected);
});

const LONG = 'Research notes for the new product range and the autumn campaign';

it.each([
  [['Clients', 'Work'], 'Work / Clients'],
  [['Project Alpha Launch Plan', 'Marketing Department Notes'], '... / Project Alpha Launch Plan'],
  [[LONG], 'Research notes for the new product range and...'],
  [[LONG, 'Work'], '... / Research notes for the new product range and...'],
  [[], ''],
])('writes the way to a board under %j as %j', (titles, path) => {
  expect(getBoardSearchResultEntryBreadcrumbs(titles.map((title) => ({ _id: title, title })))).toBe(path);
});
