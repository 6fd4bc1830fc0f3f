import { registeredElementTypes } from '#common/elements/elementRegistry.ts';

/**
 * For the code of a list that shows elements: waits for all their read-only views, too. One that came later would push
 * down those below it.
 */
export async function withElementViews<Module>(loading: Promise<Module>): Promise<Module> {
  const types = Object.values(registeredElementTypes);
  const views = types.map(({ presentationalComponent }) => presentationalComponent?.preload?.());
  const [module] = await Promise.all([loading, ...views]);
  return module;
}
