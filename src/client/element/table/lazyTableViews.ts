import { lazyView } from '../../routing/lazyView.tsx';

export const LazyTableContainer = lazyView(async () => (await import('./TableContainer.tsx')).TableContainer);

export const LazyTable = lazyView(async () => (await import('./Table.tsx')).Table);
