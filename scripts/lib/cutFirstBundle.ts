import { sumBy } from 'es-toolkit';

type Module = { importedIds: readonly string[]; code: string | null };
type GetModule = (id: string) => Module | null;

/** More parts would cost time: a browser sends six requests at once, and the board's must be among the first. */
const PARTS = 2;

/** Style sheets hold no code, React has a file of its own, and only a little of the last library is kept. */
const WEIGHTLESS = /\.scss$|\/node_modules\/(react|react-dom|scheduler|es-toolkit)\//;

/** All that the entry imports, in the order in which it runs. */
function listInOrder(entryId: string, getModule: GetModule) {
  const visited = new Set<string>();
  const order: string[] = [];
  function visit(id: string) {
    if (visited.has(id)) return;
    visited.add(id);
    getModule(id)?.importedIds.forEach(visit);
    order.push(id);
  }
  visit(entryId);
  return order;
}

/**
 * The browser reads each file on a thread of its own, so a few of about one size are ready sooner than one.
 * Answers the name of each module's file. None imports from a later one, and the style sheets stay together.
 */
export function cutFirstBundle(entryId: string, getModule: GetModule) {
  const order = listInOrder(entryId, getModule);
  const positions = new Map(order.map((id, index) => [id, index]));
  const getSize = (id: string) => (WEIGHTLESS.test(id) ? 0 : (getModule(id)?.code?.length ?? 0));
  const partSize = sumBy(order, getSize) / PARTS;

  const names = new Map<string, string>();
  let part = 1;
  let size = 0;
  let lastNeeded = 0;
  for (const [index, id] of order.entries()) {
    names.set(id, `start${id.endsWith('.scss') ? 1 : part}`);
    size += getSize(id);
    // Modules that import each other in a circle belong into one file.
    for (const nextId of getModule(id)?.importedIds ?? []) {
      lastNeeded = Math.max(lastNeeded, positions.get(nextId) ?? 0);
    }
    if (size >= part * partSize && lastNeeded <= index) part++;
  }
  return names;
}
