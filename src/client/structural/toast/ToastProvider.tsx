import { noop } from 'es-toolkit';
import { OrderedMap } from 'immutable';
import { type ComponentProps, createContext, type ReactElement, type ReactNode, use, useState } from 'react';

type ToastElement = ReactElement<ComponentProps<'div'>>;
type ToastRegistry = { addToast(id: string, element: ToastElement): void; removeToast(id: string): void };

const NO_TOASTS = OrderedMap<string, ToastElement>();

const ToastRendererContext = createContext(NO_TOASTS);
const ToastContext = createContext<ToastRegistry>({ addToast: noop, removeToast: noop });

export const useToastRendererContext = () => use(ToastRendererContext);
export const useToastContext = () => use(ToastContext);

export function ToastProvider({ children }: { children?: ReactNode }) {
  const [toasts, setToasts] = useState(NO_TOASTS);
  const [registry] = useState<ToastRegistry>({
    addToast: (id, element) => setToasts((current) => current.set(id, element)),
    removeToast: (id) => setToasts((current) => current.delete(id)),
  });

  return (
    <ToastContext value={registry}>
      <ToastRendererContext value={toasts}>{children}</ToastRendererContext>
    </ToastContext>
  );
}
