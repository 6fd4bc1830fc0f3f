import { escapeRegExp, sortBy } from 'es-toolkit';
import type { BoardTemplateEntry } from '#common/api/templatesApi.ts';

const getMatchScore = (query: string, { title, keywords }: BoardTemplateEntry) =>
  [title, keywords]
    .filter(Boolean)
    .join(', ')
    .search(new RegExp(escapeRegExp(query), 'i'));

/** The pinned matches first, and within either group the one whose match starts earliest. */
export function searchTemplates(entries: BoardTemplateEntry[], query: string, pinned: BoardTemplateEntry[]) {
  const matches = entries.filter((entry) => getMatchScore(query, entry) >= 0);
  return sortBy(matches, [
    (entry) => Number(!pinned.some(({ id }) => id === entry.id)),
    (entry) => getMatchScore(query, entry),
  ]);
}
