import { afterAll, expect, it } from 'vitest';
import type { IconSearchAnswer } from '#common/icons/iconTypes.ts';
import { startTestService } from '../../../testing/testService.ts';

const service = await startTestService();
afterAll(() => service.close());

async function search(query: Record<string, string>) {
  const response = await fetch(`${service.origin}/api/icons?${new URLSearchParams(query)}`);
  return ((await response.json()) as IconSearchAnswer).icons;
}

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

it('takes a short word of a title for a whole one, and what is typed into the search for a beginning', async () => {
  const getIds = async (query: object) => (await search({ search: 'may', ...query })).map(({ id }) => id);
  expect([await getIds({ queryType: 'title' }), await getIds({})]).toEqual([[], ['hamburger']]);
});

it.each([
  ['Mood board', 'palette'],
  ['Set drawing', 'pencil'],
])('gives the board %j the picture %s', async (title, id) => {
  expect((await search({ search: title, queryType: 'title' }))[0]?.id).toBe(id);
});

it('finds a picture by a search term that is not in its name', async () => {
  expect((await search({ search: 'idea' })).map(({ id }) => id)).toContain('lightbulb');
});

it('offers a full page of general pictures for an empty search, and nothing for one that finds nothing', async () => {
  expect(await search({ search: '' })).toHaveLength(32);
  expect(await search({ search: 'qqzzx' })).toEqual([]);
});
