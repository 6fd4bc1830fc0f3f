import type { ComponentType } from 'react';
import { lazyView } from '../../routing/lazyView.tsx';
import { AuthPending } from './AuthPending.tsx';

export const lazyAuthView = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazyView(load, <AuthPending />);
