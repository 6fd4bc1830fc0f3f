export type LocationQuery = Readonly<Record<string, string | undefined>>;
export type QueryParams = Readonly<Record<string, string | number | boolean | null | undefined>>;

/** What a navigation tells those who follow the location change it causes. */
export type NavigationState = {
  keepSelection?: boolean;
  trackTiming?: boolean;
  navigationSource?: string;
  /** Only the address of what is shown has changed, as when somebody renames the board. */
  isCorrection?: boolean;
  /** A guest was sent away from a board that is closed to them. */
  isBoardDenied?: boolean;
  /** The service has signed this device out. */
  isSessionEnded?: boolean;
};

/** Plain data throughout: locations cross to the shell and come back from the undo stack. */
export type RouteLocation = {
  pathname: string;
  search: string;
  hash: string;
  /** The parsed `search`, decoded once. */
  query: LocationQuery;
  /** "POP" is a step back or forward, and the page load. */
  action: 'PUSH' | 'REPLACE' | 'POP';
  /** The paths that lie right behind in the history, as far as they are known. The nearest comes first. */
  behind?: readonly string[];
  state?: NavigationState;
};

export const parseQuery = (search: string): LocationQuery => Object.fromEntries(new URLSearchParams(search));

/** Parameters without a value are left out. */
export function withQuery(pathname: string, params: QueryParams = {}): string {
  const search = Object.entries(params)
    .flatMap(([key, value]) =>
      value === undefined || value === null ? [] : `${encodeURIComponent(key)}=${encodeURIComponent(value)}`,
    )
    .join('&');
  return search ? `${pathname}?${search}` : pathname;
}

export const getLocationUrl = ({ pathname, search, hash }: Pick<RouteLocation, 'pathname' | 'search' | 'hash'>) =>
  `${pathname}${search}${hash}`;
