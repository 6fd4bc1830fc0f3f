import type { ElementId } from '../elements/elementModel.ts';

/** The route is really spelt "uses". The service answers "users/me/element-cache" as well. */
export const ELEMENT_CACHE_ROUTE = 'uses/me/element-cache';

export const TEMPLATE_TYPES = { BUILT_IN: 'BUILT_IN', CUSTOM: 'CUSTOM', EMPTY: 'EMPTY' } as const;

type TemplateType = keyof typeof TEMPLATE_TYPES;

export type BoardTemplate = {
  id: string;
  title: string;
  type: TemplateType;
  /** The board whose contents are copied. */
  templateBoardId: ElementId;
  keywords?: string;
};

/** A template in a listing, where `displayName` wins over its title. */
export type BoardTemplateEntry = Omit<BoardTemplate, 'templateBoardId'> & { displayName?: string };

type BoardTemplateCollection = { id: string; title: string; templates: BoardTemplateEntry[] };

export type TemplateCatalogue = {
  templates: BoardTemplate[];
  /** The templates to suggest, the best first. */
  defaultTemplateListing: BoardTemplateEntry[];
  templateCollections: BoardTemplateCollection[];
};
