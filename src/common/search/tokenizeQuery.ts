type QueryFilter = { type: string; value: string };

const hasColon = (token: string) => token.includes(':');

function toFilter(token: string): QueryFilter {
  const pieces = token.split(':');
  return { type: pieces[0] ?? '', value: pieces.at(-1) ?? '' };
}

/** Parts the `type:value` tokens from the free text. Words that `isFilter` refuses, such as "10:30", stay text. */
function tokenizeQuery(text: string, isFilter: (filter: QueryFilter) => boolean = () => true) {
  const isFilterToken = (token: string) => hasColon(token) && isFilter(toFilter(token));
  const tokens = text.split(' ');
  return {
    filters: tokens.filter(isFilterToken).map(toFilter),
    query: tokens.filter((token) => !isFilterToken(token)).join(' '),
  };
}

const TYPE_FILTER_KEYS = ['t', 'type', 'elementtype'];
const isTypeFilter = ({ type, value }: QueryFilter) => !!value && TYPE_FILTER_KEYS.includes(type.toLowerCase());

export const toPhrase = (text: string) => text.trim().replace(/\s+/g, ' ');

/** "t:card budget" asks for the phrase "budget" in elements of the type "CARD". No types means any. */
export function parseElementQuery(text: string) {
  const { filters, query } = tokenizeQuery(text, isTypeFilter);
  return { types: filters.map(({ value }) => value.toUpperCase()), phrase: toPhrase(query) };
}
