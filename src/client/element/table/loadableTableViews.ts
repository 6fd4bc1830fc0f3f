import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableTableContainer = lazyView(() => import('./TableContainer.tsx'), 'TableContainer');

export const LoadableTable = lazyView(() => import('./Table.tsx'), 'Table');
