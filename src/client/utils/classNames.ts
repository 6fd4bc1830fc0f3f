type ClassName = string | false | null | undefined | Record<string, unknown>;

/** Joins texts, and of a record the keys whose values are truthy. */
export function classNames(...names: ClassName[]): string {
  const joined: string[] = [];
  for (const name of names) {
    if (!name) continue;
    if (typeof name === 'string') joined.push(name);
    else for (const key in name) if (name[key]) joined.push(key);
  }
  return joined.join(' ');
}
