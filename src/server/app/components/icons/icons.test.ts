/*
 * Checks the icon search through HTTP at a running test service, and the drawings directly from
 * the catalogue. One service is started for the whole file and closed after its last test.
 */
import { afterAll, expect, it } from 'vitest';
import type { IconSearchAnswer } from '#common/icons/iconTypes.ts';
import { isPlainDrawing } from '#common/icons/iconUtils.ts';
import { startTestService } from '#server/testing/testService.ts';
import { getIcons, toBoardIcon } from './iconCatalogue.ts';

const service = await startTestService();
afterAll(() => service.close());

async function search(query: Record<string, string>) {
  // No token is sent, so each search is that of a guest.
  const response = await fetch(`${service.origin}/api/icons?${new URLSearchParams(query)}`);
  return ((await response.json()) as IconSearchAnswer).icons;
}

// The cases are a whole word, the beginning of one, and a plural within a sentence.
it.each([
  ['camera', 'camera'],
  ['Pizz', 'pizza'],
  ['Names for the cats', 'cat'],
])('finds for %j first of all %j, also for a guest', async (text, id) => {
  const [icon, ...others] = await search({ search: text, count: '1' });
  expect(icon).toMatchObject({ id, type: 'svg' });
  expect(atob(icon?.svg ?? '')).toMatch(/^<svg .*<path d=".*<\/svg>$/);
  expect(others).toEqual([]);
});

// An empty list means that the title must get no icon at all, even where a search would find one
// by its terms.
it.each([
  ['Mood board', ['palette']],
  ['Kitchen', ['cooking-pot']],
  ['Guest bath', ['bath']],
  ['Contracts', ['signature']],
  ['Parties', ['party-popper']],
  ['Questions for the architect', ['drafting-compass']],
  ['Book club', ['book']],
  ['May', []],
  ['Knitting', []],
  ['Landing page', []],
])('takes the board %j for %j, and for nothing that is only next to it', async (title, ids) => {
  expect((await search({ search: title, queryType: 'title' })).map(({ id }) => id)).toEqual(ids);
});

it('finds a picture by a search term that is not in its name', async () => {
  expect((await search({ search: 'idea' })).map(({ id }) => id)).toContain('lightbulb');
});

it('offers a full page of general pictures for an empty search, and nothing for one that finds nothing', async () => {
  // There are 32 built-in fallback ids, so this fails as soon as one of them is missing from the
  // catalogue.
  expect(await search({ search: '' })).toHaveLength(32);
  expect(await search({ search: 'qqzzx' })).toEqual([]);
});

it('draws all icons so plainly that windows show them', () => {
  const drawings = getIcons(service.stores.db).map((icon) => atob(toBoardIcon(icon).svg ?? ''));
  // Without this, the next check would also pass for an empty catalogue.
  expect(drawings.length).toBeGreaterThan(1000);
  expect(drawings.filter((drawing) => !isPlainDrawing(drawing))).toEqual([]);
});
