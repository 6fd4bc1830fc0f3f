export const getUtmDataFromObject = <Value>(query?: Readonly<Record<string, Value>> | null) =>
  Object.fromEntries(Object.entries(query ?? {}).filter(([name]) => name.startsWith('utm_')));
