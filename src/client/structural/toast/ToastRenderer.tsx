import { type ComponentProps, type CSSProperties, cloneElement, memo } from 'react';
import { TransitionGroup } from '../../components/animations/TransitionGroup.tsx';
import { useToastRendererContext } from './ToastProvider.tsx';
import './ToastRenderer.scss';

export const ToastRenderer = memo(function ToastRenderer(props: ComponentProps<'div'>) {
  const toasts = useToastRendererContext();
  return (
    <div role="status" aria-atomic="false" {...props} className="ToastRenderer">
      <TransitionGroup name="fade-and-slide" timeout={300} appear>
        {[...toasts].map(([id, toast], index) =>
          cloneElement(toast, { key: id, style: { '--index': index } as CSSProperties }),
        )}
      </TransitionGroup>
    </div>
  );
});
