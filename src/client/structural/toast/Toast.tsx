import { type ComponentProps, useEffect, useId } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { giveWay } from '../../utils/keyboard/giveWay.ts';
import { useToastContext } from './ToastProvider.tsx';

/** Shows in the `ToastRenderer` for as long as it is mounted. */
export function Toast(props: ComponentProps<'div'>) {
  const { addToast, removeToast } = useToastContext();
  const id = useId();

  useEffect(
    () => addToast(id, <div ref={giveWay} {...props} className={classNames('Toast', props.className)} />),
    [addToast, id, props],
  );
  useEffect(() => () => removeToast(id), [removeToast, id]);
  return null;
}
