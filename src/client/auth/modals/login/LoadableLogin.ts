import { lazyAuthView } from '../lazyAuthView.tsx';

export const LoadableLogin = lazyAuthView(async () => (await import('./Login.tsx')).Login);
