import { groupBy } from 'es-toolkit';
import { ELEMENT_CACHE_ROUTE, TEMPLATE_TYPES, type TemplateCatalogue } from '#common/api/templatesApi.ts';
import { slugify } from '#common/utils/stringUtil.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { BUILT_IN_TEMPLATES, type BuiltInTemplate } from './builtInTemplates.ts';
import { getSeededBoardId, seedTemplates } from './seedTemplates.ts';

const DEFAULT_LISTING_LENGTH = 5;

const toEntry = ({ id, title, keywords }: BuiltInTemplate) => ({ id, title, keywords, type: TEMPLATE_TYPES.BUILT_IN });

export function getTemplates(call: GuestCall): TemplateCatalogue {
  // Only the catalogue leads to these boards, so a start need not wait for them.
  seedTemplates(call);
  const categories = Object.entries(groupBy(BUILT_IN_TEMPLATES, ({ category }) => category));
  return {
    templates: BUILT_IN_TEMPLATES.map((template) => ({
      ...toEntry(template),
      templateBoardId: getSeededBoardId(template, 'example'),
    })),
    defaultTemplateListing: BUILT_IN_TEMPLATES.slice(0, DEFAULT_LISTING_LENGTH).map(toEntry),
    templateCollections: categories.map(([title, templates]) => ({
      id: slugify(title),
      title,
      templates: templates.map(toEntry),
    })),
  };
}

export const templateRoutes: Route[] = [
  // A user's templates are read from the database at every start, so there is no cache to drop.
  { method: 'DELETE', path: ELEMENT_CACHE_ROUTE, handle: () => ({}) },
  { method: 'DELETE', path: 'users/me/element-cache', handle: () => ({}) },
];
