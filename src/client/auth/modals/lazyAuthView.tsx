/*
 * Gives auth views a common AuthPending element; the name must be a key of the loaded module.
 */
import { lazyView, type View } from '../../routing/lazyView.tsx';
import { AuthPending } from './AuthPending.tsx';

export const lazyAuthView = <Name extends string, Module extends Record<Name, View>>(
  load: () => Promise<Module>,
  name: Name,
) => lazyView(load, name, <AuthPending />);
