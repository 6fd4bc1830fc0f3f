import { type ComponentProps, useEffect, useId } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { useToastContext } from './ToastProvider.tsx';

/** Shows in the `ToastRenderer` for as long as it is mounted. */
export function Toast(props: ComponentProps<'div'>) {
  const { addToast, removeToast } = useToastContext();
  const id = useId();

  useEffect(
    () => addToast(id, <div {...props} className={classNames('Toast', props.className)} />),
    [addToast, id, props],
  );
  useEffect(() => () => removeToast(id), [removeToast, id]);
  return null;
}
