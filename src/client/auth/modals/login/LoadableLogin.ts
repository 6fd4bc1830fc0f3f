/*
 * Loads the login view on demand, with AuthPending as its pending element.
 */
import { lazyAuthView } from '../lazyAuthView.tsx';

export const LoadableLogin = lazyAuthView(() => import('./Login.tsx'), 'Login');
