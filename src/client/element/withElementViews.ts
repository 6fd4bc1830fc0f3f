import { registeredElementTypes } from '#common/elements/elementRegistry.ts';

/** Has a list wait for the read-only views of all elements, too: one that came later would push down those below it. */
export async function withElementViews<Module>(loading: Promise<Module>): Promise<Module> {
  const types = Object.values(registeredElementTypes);
  const views = types.map(({ presentationalComponent }) => presentationalComponent?.preload?.());
  const [module] = await Promise.all([loading, ...views]);
  return module;
}
