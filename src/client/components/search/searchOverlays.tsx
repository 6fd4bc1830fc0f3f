/*
 * Mounts two lazily loaded search components while the element filter has a query. Each wrapper
 * reads the query from the store itself, so the parent need not pass it down.
 */
import { getCurrentElementFilterQuery } from '../../element/elementFilter/elementFilterSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';

const ClearSearchToast = lazyView(async () => (await import('./ClearSearchToast.tsx')).ClearSearchToast);
const PointerLayer = lazyView(async () => (await import('../pointsOfInterest/pointers/PointerLayer.tsx')).PointerLayer);

export function LazyClearSearchToast() {
  const query = useAppSelector(getCurrentElementFilterQuery);
  // An empty query is falsy, so clearing the search unmounts the toast.
  return query ? <ClearSearchToast query={query} /> : null;
}

export function LazyPointerLayer({ viewport }: { viewport: HTMLElement }) {
  const query = useAppSelector(getCurrentElementFilterQuery);
  return query ? <PointerLayer viewport={viewport} /> : null;
}
