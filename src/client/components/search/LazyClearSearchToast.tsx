import { getCurrentElementFilterQuery } from '../../element/elementFilter/elementFilterSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';

const ClearSearchToast = lazyView(async () => (await import('./ClearSearchToast.tsx')).ClearSearchToast);

export function LazyClearSearchToast() {
  const query = useAppSelector(getCurrentElementFilterQuery);
  return query ? <ClearSearchToast query={query} /> : null;
}
