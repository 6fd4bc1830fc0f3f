import { clearElementFilter } from '../../element/elementFilter/elementFilterActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';

export function ClearSearchToast({ query }: { query: string }) {
  const dispatch = useAppDispatch();
  return (
    <Toast className="ClearSearchToast" onClick={() => dispatch(clearElementFilter())}>
      <span>Showing results for&nbsp;‘{query}’</span>
      <ToastDismissButton />
    </Toast>
  );
}
