import { clearElementFilter } from '../../element/elementFilter/elementFilterActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';

export function ClearSearchToast({ query }: { query: string }) {
  const dispatch = useAppDispatch();
  return (
    <Toast className="ClearSearchToast" onClick={() => dispatch(clearElementFilter())}>
      <span className="verb">
        Showing results for&nbsp;<span className="query">"{query}"</span>
      </span>
      <ToastDismissButton />
    </Toast>
  );
}
