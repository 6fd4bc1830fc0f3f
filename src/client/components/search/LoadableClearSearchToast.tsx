import { isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { getCurrentElementFilterQuery } from '../../element/elementFilter/elementFilterSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';

const ClearSearchToast = lazyView(() => import('./ClearSearchToast.tsx'), 'ClearSearchToast');

export function LoadableClearSearchToast() {
  const query = useAppSelector(getCurrentElementFilterQuery);
  const isBoardShown = useAppSelector(isCurrentBoardFetched);
  return query && isBoardShown ? <ClearSearchToast query={query} /> : null;
}
