import { escapeRegExp } from 'es-toolkit';
import { type BoardTemplateEntry, TEMPLATE_TYPES } from '#common/api/templatesApi.ts';

/** Null stands for no template. */
export const EMPTY_BOARD_TEMPLATE = { id: null, type: TEMPLATE_TYPES.EMPTY, displayName: 'Empty board' } as const;

const getTemplateSearchQueryFields = ({ title, keywords }: BoardTemplateEntry) =>
  [title, keywords].filter(Boolean).join(', ');

/** Where the first match starts, or -1. */
const getMatchScore = (query: string, entry: BoardTemplateEntry) =>
  getTemplateSearchQueryFields(entry).search(new RegExp(escapeRegExp(query), 'i'));

export const matchTemplate = (query: string) => (entry: BoardTemplateEntry) => getMatchScore(query, entry) >= 0;

/** The pinned matches first, and within either group the one whose match starts earliest. */
export const sortMatchedTemplates = (query: string, pinned: BoardTemplateEntry[]) => {
  const isPinned = (entry: BoardTemplateEntry) => pinned.some(({ id }) => id === entry.id);
  return (a: BoardTemplateEntry, b: BoardTemplateEntry) =>
    Number(isPinned(b)) - Number(isPinned(a)) || getMatchScore(query, a) - getMatchScore(query, b);
};
