export type RouteParams = Readonly<Record<string, string | undefined>>;

const toSegments = (path: string) => path.split('/').filter(Boolean);

const getParamName = (segment: string) => (segment.startsWith(':') ? segment.slice(1).replace(/\?$/, '') : undefined);

export const getParamNames = (pattern: string) => toSegments(pattern).flatMap((segment) => getParamName(segment) ?? []);

function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    // A stray "%" in a typed address is taken as it stands.
    return segment;
  }
}

/**
 * Matches a whole pathname. Besides plain segments a pattern has `:name`,
 * and at its end `:name?` (may be missing) or `*` (whatever follows).
 */
export function matchPath(pattern: string, pathname: string): RouteParams | null {
  const expected = toSegments(pattern);
  const actual = toSegments(pathname).map(decodeSegment);
  const params: Record<string, string> = {};

  for (const [index, segment] of expected.entries()) {
    if (segment === '*') return params;
    const name = getParamName(segment);
    const value = actual[index];
    if (value === undefined) return name && segment.endsWith('?') ? params : null;
    if (name) params[name] = value;
    else if (value !== segment) return null;
  }
  return actual.length === expected.length ? params : null;
}

export function fillPath(pattern: string, params: RouteParams): string {
  const segments = toSegments(pattern).map((segment) => {
    const name = getParamName(segment);
    return name ? encodeURIComponent(params[name] ?? '') : segment;
  });
  return `/${segments.filter(Boolean).join('/')}`;
}
