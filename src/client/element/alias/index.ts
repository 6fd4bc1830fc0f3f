import { registerAlias } from '#common/alias/index.ts';
import { Alias, AliasPresentational } from './Alias.tsx';

export const registerAliasViews = () =>
  registerAlias({ containerComponent: Alias, presentationalComponent: AliasPresentational });
