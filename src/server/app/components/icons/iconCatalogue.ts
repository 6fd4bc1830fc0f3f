import { createRequire } from 'node:module';
import { difference, once, sortBy } from 'es-toolkit';
import { BoardIconType } from '#common/icons/iconConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { slugify } from '#common/utils/stringUtil.ts';
import type { Database } from '#server/database/database.ts';
import { TITLE_TERMS } from './titleTerms.ts';

type Shape = [tag: string, attributes: Record<string, string>];

export type CatalogueIcon = {
  id: string;
  nameWords: string[];
  /** The terms of the set that the icon comes from. They are for searching: in it, knitting leads to a volleyball. */
  tags: string[];
  /** All search terms. Those that are no tags can be meant by a title, too. */
  terms: string[];
  /** The single words of the terms. */
  keywords: string[];
  fallback: boolean;
  shapes: Shape[];
};

/** Icons that are offered for an empty search, and when nothing is found. */
const FALLBACK_IDS =
  `lightbulb star heart house briefcase book-open camera palette pencil image headphones film map plane
  calendar target rocket flag users message-circle folder shopping-cart graduation-cap leaf coffee utensils gift trophy
  globe sparkles puzzle chart-line`.split(/\s+/);

/** The controls of an editor, and crossed-out or badged variants, say nothing about what a board holds. */
const CONTROL_FAMILY =
  /^(a-|align|arrows?-|between|case-|chevrons?-|corner-|eraser|flip-|fold-|gallery-|grid-|grip|heading|layout-|list-|move-|panels?-|rows-|columns-|separator|square-|table-|text-|unfold-)/;
const VARIANT_ENDING = /-(off|x|plus|minus|check|dashed|cog|up|down|left|right|alert|warning|\d+)$/;

export const toWords = (text: string) => slugify(text).split('-').filter(Boolean);

const withTerms = (terms: string[]) => ({ terms, keywords: terms.flatMap(toWords) });

/** The catalogue is read at the first search: most runs of the service never need it. */
const getCatalogue = once(() => {
  const require = createRequire(import.meta.url);
  const shapesById: Record<string, Shape[]> = require('lucide-static/icon-nodes.json');
  const tagsById: Partial<Record<string, string[]>> = require('lucide-static/tags.json');

  return Object.entries(shapesById)
    .filter(([id]) => !CONTROL_FAMILY.test(id) && !VARIANT_ENDING.test(id))
    .map(([id, shapes]): CatalogueIcon => {
      const titleTerms = TITLE_TERMS[id]?.split(', ') ?? [];
      const tags = difference(tagsById[id] ?? [], titleTerms);
      return {
        ...{ id, shapes, nameWords: toWords(id), tags },
        ...withTerms([...tags, ...titleTerms]),
        fallback: FALLBACK_IDS.includes(id),
      };
    });
});

/** The catalogue as staff have edited it. */
export function getIcons(db: Database): CatalogueIcon[] {
  const rows = db.all<{ id: string; keywords: string; fallback: number }>('SELECT * FROM icon_settings');
  const edits = new Map(rows.map((row) => [row.id, row]));
  return getCatalogue().map((icon) => {
    const edit = edits.get(icon.id);
    return edit ? { ...icon, ...withTerms(JSON.parse(edit.keywords)), fallback: edit.fallback === 1 } : icon;
  });
}

export const saveIconSettings = (db: Database, id: string, terms: string[], fallback: boolean) =>
  db.run(
    'INSERT OR REPLACE INTO icon_settings (id, keywords, fallback) VALUES (?, ?, ?)',
    ...[id, JSON.stringify(terms), Number(fallback)],
  );

/** Icons that staff have chosen come first, since the built-in ones alone fill a page. */
export const getFallbackIcons = (icons: CatalogueIcon[]) =>
  sortBy(
    icons.filter(({ fallback }) => fallback),
    [({ id }) => FALLBACK_IDS.indexOf(id)],
  );

const ROOT_ATTRIBUTES =
  'xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"';

const drawShape = ([tag, attributes]: Shape) =>
  `<${tag} ${Object.entries(attributes)
    .map(([name, value]) => `${name}="${value}"`)
    .join(' ')}/>`;

export const toBoardIcon = ({ id, nameWords, shapes }: CatalogueIcon): BoardIcon => ({
  id,
  type: BoardIconType.SVG,
  name: nameWords.join(' '),
  svg: btoa(`<svg ${ROOT_ATTRIBUTES}>${shapes.map(drawShape).join('')}</svg>`),
});
