import { getElementDisplayName } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';

type QueryFilter = { type: string; value: string };

export const hasColon = (token: string) => token.includes(':');

function toFilter(token: string): QueryFilter {
  const pieces = token.split(':');
  return { type: pieces[0] ?? '', value: pieces.at(-1) ?? '' };
}

/** Parts the `type:value` tokens from the free text. Words that `isFilter` refuses, such as "10:30", stay text. */
export function tokenizeQuery(text: string, isFilter: (filter: QueryFilter) => boolean = () => true) {
  const isFilterToken = (token: string) => hasColon(token) && isFilter(toFilter(token));
  const tokens = text.split(' ');
  return {
    filters: tokens.filter(isFilterToken).map(toFilter),
    query: tokens.filter((token) => !isFilterToken(token)).join(' '),
  };
}

const TYPE_FILTER_KEYS = ['t', 'type', 'elementtype'];
const isTypeFilter = ({ type, value }: QueryFilter) => !!value && TYPE_FILTER_KEYS.includes(type.toLowerCase());

/** A type can be called by its own name, and by the one that users read, which a board and its shortcuts share. */
function toElementType(value: string) {
  const types = Object.values(ElementType);
  const ownName = value.toUpperCase();
  const isNamed = (type: ElementType) => getElementDisplayName(type)?.toUpperCase().replaceAll(' ', '-') === ownName;
  return types.find((type) => type === ownName) ?? types.find(isNamed) ?? ownName;
}

/** The words of a query always stand together, so quotation marks around them say nothing more. */
const toPhrase = (text: string) =>
  text
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/^["“”](.*)["“”]$/, '$1')
    .trim();

/** "t:note budget" asks for the phrase "budget" in notes. No types means any. */
export function parseElementQuery(text: string) {
  const { filters, query } = tokenizeQuery(text, isTypeFilter);
  return { types: filters.map(({ value }) => toElementType(value)), phrase: toPhrase(query) };
}
